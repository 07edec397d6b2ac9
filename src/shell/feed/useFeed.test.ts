// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { cardKey } from './feedCard'
import { feedTabs, type FeedTabKey } from './feedTabs'
import type { WaterfallItem } from './homeWaterfall'
import { useFeed } from './useFeed'

vi.mock('@/runtime/overlays', () => ({ showToast: vi.fn(), hideLoading: vi.fn() }))

/** Answers wait until the test gives them. */
let asked: { fields: URLSearchParams; answer: (items?: Partial<WaterfallItem>[]) => Promise<void> }[]

beforeEach(() => {
  asked = []
  const ask = (url: string) =>
    new Promise<Response>((resolve, reject) => {
      const answer = async (items?: Partial<WaterfallItem>[]) => {
        const reply = { resultCode: '000000', resultDes: '操作成功', data: { waterfallItems: items } }
        if (items) resolve(new Response(JSON.stringify(reply)))
        else reject(new Error('no network'))
        await new Promise((done) => setTimeout(done))
      }
      asked.push({ fields: new URL(url, 'http://x').searchParams, answer })
    })
  vi.stubGlobal('fetch', ask)
})

const note = (id: number) => ({
  id: `BN${id}`,
  type: 3 as const,
  extendFields: { activeSortUid: `BN${id}`, comment: '' },
})
const listing = (id: number) => ({ id: `XZ${id}`, type: 11 as const, extendFields: { cursorTime: 100 - id } })
const sent = (name: string) => asked.at(-1)!.fields.get(name)

function start() {
  let key: FeedTabKey = 'tab1'
  const feed = useFeed(() => feedTabs[key])
  void feed.reload()
  return { feed, ids: () => feed.rows.value.map(({ id }) => id), choose: (to: FeedTabKey) => void (key = to) }
}

test('pages follow each other, and a card that comes again is shown once', async () => {
  const { feed, ids } = start()
  void feed.loadMore()
  expect(asked).toHaveLength(1)
  const unknown = { ...note(9), type: 12 } as unknown as WaterfallItem
  await asked[0]!.answer([note(1), unknown, note(2)])
  void feed.loadMore()
  expect([sent('pageNum'), sent('preTotal'), sent('lastQueryNoteActiveSortUid')]).toEqual(['2', '3', 'BN2'])
  await asked[1]!.answer([note(2), note(3)])
  expect(ids()).toEqual(['BN1', 'BN2', 'BN3'])
  expect(new Set(feed.rows.value.map(cardKey)).size).toBe(3)

  // The server can send the last cards for ever.
  void feed.loadMore()
  await asked[2]!.answer([note(3)])
  expect(feed.state.value).toBe('end')
})

test('dropped kinds are neither shown nor counted', async () => {
  const feed = useFeed(() => ({ ...feedTabs.tab8, dropped: [1, 2, 8] as const }))
  void feed.reload()
  await asked[0]!.answer([note(1), { ...note(2), type: '2' }])
  void feed.loadMore()
  expect([feed.rows.value.length, sent('preTotal')]).toEqual([1, '1'])
})

test('a page that failed is asked again', async () => {
  const { feed, ids } = start()
  await asked[0]!.answer()
  expect(feed.state.value).toBe('failed')
  void feed.loadMore()
  expect(sent('pageNum')).toBe('1')
  await asked[1]!.answer([note(1)])
  expect(ids()).toEqual(['BN1'])
})

test('an answer from before a change of tab changes nothing', async () => {
  const { feed, ids, choose } = start()
  choose('tab4')
  void feed.reload({ clear: true })
  await asked[0]!.answer([note(1), listing(1)])
  expect(ids()).toEqual([])
  await asked[1]!.answer([note(5)])
  expect(ids()).toEqual(['BN5'])
  choose('tab1')
  void feed.reload({ clear: true })
  expect([sent('preTotal'), sent('lastQueryNoteActiveSortUid'), sent('lastQueryPersonalListingId')]).toEqual([
    '0',
    '',
    '',
  ])
})

test('listings go on where a tab has left off, until the feed starts anew', async () => {
  const { feed, choose } = start()
  await asked[0]!.answer([listing(2), listing(7)])
  choose('tab2')
  void feed.reload({ clear: true })
  expect(sent('lastQueryPersonalListingId')).toBe('')
  choose('tab1')
  void feed.reload({ clear: true })
  expect([sent('lastQueryPersonalListingTime'), sent('lastQueryPersonalListingId')]).toEqual(['93', 'XZ7'])
  feed.forgetListings()
  void feed.reload({ clear: true })
  expect(sent('lastQueryPersonalListingId')).toBe('')
})
