import { expect, it, vi } from 'vitest'
import { getData, noReply } from '@/foundation/request'
import { postPager, usePostRows, type PostRow } from './postRows'

vi.mock('@/foundation/request', async (original) => ({ ...(await original()), getData: vi.fn() }))
vi.mock('@/shell/cards/useKnowRefresh', () => ({ useKnowRefresh: () => ({}) }))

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

/** Two kinds of posts on a server, and a list that shows them in pages of four. */
function listOf(counts: Record<'notes' | 'review', number>) {
  const ids = (name: string, count: number) => Array.from({ length: count }, (_, place) => `${name}${place}`)
  const db = { notes: ids('n', counts.notes), review: ids('r', counts.review) }
  const asked: string[] = []
  const waits: Partial<Record<string, Promise<void>>> = {}
  vi.mocked(getData).mockImplementation(async (path, fields) => {
    const { pageNum } = fields as { pageNum: number }
    const kind = path as keyof typeof db
    asked.push(`${kind} ${pageNum}`)
    const list = db[kind].slice(4 * (pageNum - 1), 4 * pageNum).map((id) => ({ id }))
    const total = db[kind].length
    await waits[kind]
    return { resultCode: '000000', data: { list, total } }
  })
  const posts = usePostRows()
  const start = () =>
    posts.start({
      sources: [
        { type: 'notes', path: 'notes' },
        { type: 'review', path: 'review' },
      ],
      pageSize: 4,
    })
  const remove = (id: string) => {
    db.notes.splice(db.notes.indexOf(id), 1)
    posts.remove(posts.rows.value.find((row) => row.id === id)!)
  }
  async function readOn() {
    asked.length = 0
    while (posts.state.value === 'more') await posts.loadMore()
    return asked
  }
  const shown = () => posts.rows.value.map(({ id }) => id)
  return { db, waits, posts, start, remove, readOn, shown }
}

it.each([
  { gone: ['n0'], asked: ['notes 3', 'notes 4'] },
  { gone: ['n0', 'n5', 'n11'], asked: ['notes 3'] },
  { gone: ['n0', 'n1', 'n2', 'n3', 'n4'], asked: ['notes 2', 'notes 3'] },
])('after $gone were deleted, the rest of the list is complete', async ({ gone, asked }) => {
  const { db, posts, start, remove, readOn, shown } = listOf({ notes: 14, review: 0 })
  await start()
  await posts.loadMore()
  await posts.loadMore()
  gone.forEach(remove)
  expect(await readOn()).toEqual(asked)
  expect(shown()).toEqual(db.notes)
})

it('a post that is deleted while a page loads neither comes back nor hides another one', async () => {
  const { db, waits, posts, start, remove, readOn, shown } = listOf({ notes: 9, review: 5 })
  await start()
  remove('n0')
  let release = () => {}
  waits.review = new Promise((resolve) => (release = resolve))
  const loading = posts.loadMore()
  await new Promise((resolve) => setTimeout(resolve))
  remove('n1')
  release()
  await loading
  waits.notes = new Promise((resolve) => (release = resolve))
  const more = readOn()
  remove('n2')
  release()
  await more
  expect(shown().toSorted()).toEqual([...db.notes, ...db.review])
})
