import { expect, it, vi } from 'vitest'
import { getData, noReply } from '@/foundation/request'
import { postPager, type PostRow } from './postRows'

vi.mock('@/foundation/request', async (original) => ({ ...(await original()), getData: vi.fn() }))

it('a kind that fails is asked for the same page again, while the others go on', async () => {
  let reviewsFail = true
  vi.mocked(getData).mockImplementation(async (path, fields) => {
    const isReview = path === '/reviews'
    if (isReview && reviewsFail) return noReply
    const { pageNum } = fields as { pageNum: number }
    const all = isReview ? ['r1'] : ['n1', 'n2', 'n3', 'n4', 'n5']
    const list = all.slice(4 * (pageNum - 1), 4 * pageNum).map((id) => ({ id }))
    return { resultCode: '000000', data: { list, total: all.length } }
  })
  const pager = postPager<PostRow>({
    sources: [
      { type: 'notes', path: '/notes' },
      { type: 'review', path: '/reviews' },
    ],
    pageSize: 4,
  })
  const next = async () => {
    const page = (await pager())?.data
    return page && [page.list?.map(({ id, setIndex }) => `${id}@${setIndex}`).join(' '), page.hasNextPage]
  }

  expect(await next()).toEqual(['n1@0 n2@1 n3@2 n4@3', true])
  expect(await next()).toEqual(['n5@4', true])
  expect(await next()).toBeUndefined()
  reviewsFail = false
  expect(await next()).toEqual(['r1@0', false])
})
