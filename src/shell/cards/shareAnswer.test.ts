import { expect, test } from 'vitest'
import type { ShareRequest } from '@/runtime/pages'
import { shareAnswer, type SharedItem } from './shareAnswer'

const home = '/pages/index/index?inviterShareBookNo=S1'
const answer = (request: ShareRequest<SharedItem>, place = {}) =>
  shareAnswer(request, { state: 0, shareBookNo: 'S1', imgUrl: 'http://x', ...place })
const button = (from: string, more = {}): ShareRequest<SharedItem> => ({
  from: 'button',
  data: { id: 'A&1', from, ...more },
})

test('a shared content opens at its own page and names the inviter', () => {
  expect(answer(button('note'))?.path).toBe(
    '/pageshome/pages/noteDetail?from=share&chuanid=A%261&inviterShareBookNo=S1',
  )
  expect(answer(button('picture'), { state: 2 })?.path).toContain('/pictureDetail?from=share&id=')
  expect(answer(button('picture', { special: 1 }))?.path).toBe(home)
  expect(answer(button('unknown'))).toBeUndefined()
  expect(answer(button('note'), { state: 3 })?.path).toBe(home)
})

test('points, cards and the free centre have words and pictures of their own', () => {
  const points = answer({ from: 'button', data: { id: 'points', points: 20 } }, { state: 4, poster: 'p.png' })
  expect(points).toMatchObject({ path: home, imageUrl: 'http://x/myImg/share_06.png' })
  expect(points?.title).toContain('20积分')
  expect(answer({}, { state: 4, poster: 'p.png' })).toMatchObject({ title: 'Pagora', imageUrl: 'p.png' })
  expect(answer({ data: { id: 'T1', from: 'freeCenter' } })?.path).toBe(`${home}&freeid=T1`)
  expect(answer({})).toEqual({ title: 'Pagora', path: home })
})
