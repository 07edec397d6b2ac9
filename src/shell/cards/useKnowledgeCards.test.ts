// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { post } from '@/foundation/request'
import { store } from '@/foundation/store'
import { setStorage } from '@/phone/storage'
import { showModal } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { typedTitle, type CardKindName, type ListPlace, type Post } from './knowledgeCards'
import { useKnowledgeCards } from './useKnowledgeCards'

vi.mock('@/runtime/pages', async (original) => ({ ...(await original<object>()), openPage: vi.fn() }))
vi.mock('@/runtime/overlays', async (original) => ({ ...(await original<object>()), showModal: vi.fn() }))
vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), post: vi.fn() }))

const rows = (): Post[] =>
  ['me', 'other', 'me'].map((userId, at) => ({ id: `BN${at}`, userId, userName: userId }))

function cardsOf(kind: CardKindName, place: ListPlace, list = rows()) {
  const host = { singleRefresh: vi.fn(), bookReviewLike: vi.fn(), update: vi.fn() }
  return { host, list, cards: useKnowledgeCards(kind, () => list, place, host) }
}

beforeEach(() => {
  vi.resetAllMocks()
  setStorage('userId', 'me')
  store.setValue('loginStatus', true)
})

it.each<[CardKindName, string, boolean]>([
  ['note', 'notereadlist', true],
  ['creation', 'notereadlist', true],
  ['booklist', 'myshuDanList', true],
  ['note', 'persionCenter', false],
  ['booklist', 'shuDanList', false],
  ['excerpt', 'notereadlist', false],
  ['picture', 'notereadlist', false],
  ['review', 'myshupinlist', false],
])('a %s in the list "%s" can be edited and deleted by its author: %s', (kind, from, allowed) => {
  const { cards } = cardsOf(kind, { from })
  expect(cards.rows.map(cards.isOwn)).toEqual([allowed, false, allowed])
  store.setValue('loginStatus', false)
  expect(cards.rows.some(cards.isOwn)).toBe(false)
})

it.each<[CardKindName, ListPlace, opened: number | undefined, asked: number | undefined]>([
  ['note', {}, undefined, undefined],
  ['note', { isKnow: true, knowIndex: 7 }, 7, 7],
  ['note', { isKnow: true, knowIndex: -1 }, 2, undefined],
  ['note', { isKnow: 'true', knowIndex: '-1' }, 2, undefined],
  ['creation', { isKnow: true, knowIndex: -1 }, 2, 2],
  ['creation', { knowIndex: 7 }, undefined, undefined],
])('a %s with %j reports its place when it or its menu is opened', (kind, place, opened, asked) => {
  const { cards, host, list } = cardsOf(kind, place)
  void cards.open(cards.rows[2]!)
  expect(host.singleRefresh.mock.calls).toEqual(opened === undefined ? [] : [[opened]])
  expect(openPage).toHaveBeenCalledOnce()

  cards.toggle(cards.rows[2]!)
  if (asked === undefined) {
    expect(list[2]!.show).toBe(true)
    expect(host.update).toHaveBeenCalledOnce()
  } else {
    expect(host.bookReviewLike).toHaveBeenCalledWith({ name: 'show', knowIndex: asked })
    expect(list[2]!.show).toBeUndefined()
  }
})

const refusal = { resultCode: '999999', data: null }

it.each([
  ['not confirmed', false, refusal, undefined],
  ['refused by the server', true, refusal, undefined],
  ['deleted', true, { resultCode: '000000', data: null }, ['BN1', 'BN2']],
])('a post is %s', async (_, confirmed, reply, left) => {
  vi.mocked(showModal).mockResolvedValue(confirmed)
  vi.mocked(post).mockResolvedValue(reply)
  const { cards, host } = cardsOf('note', { from: 'notereadlist', isKnow: true })
  await cards.remove(cards.rows[0]!)
  expect(vi.mocked(post).mock.calls).toEqual(
    confirmed ? [['/client/bookNote/delete?ids=BN0', { ids: 'BN0' }]] : [],
  )
  expect(host.update.mock.calls[0]?.[0].map(({ id }: Post) => id)).toEqual(left)
})

it.each([
  ['cover-1', ''],
  ['@@@@边城', '边城'],
  ['@@@@钢铁是怎样炼成的', '钢铁是怎样炼'],
])('reads the typed title of the cover %s', (cover, title) => {
  expect(typedTitle(cover)).toBe(title)
})
