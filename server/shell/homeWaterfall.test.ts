/*
 * Reads the feed over HTTP from a local server, with the app's own paging code building each
 * request, so that both sides of the cursor are tested together. The tests share one server and
 * its records. Two of them change book notes in place, so a test added below them sees the changed
 * notes.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { personalStudyCursor, type StudyCursor } from '@/shell/cards/studyListing'
import { feedTabs, type FeedTabKey } from '@/shell/feed/feedTabs'
import { advance, homeWaterfallFields, startOfFeed, type WaterfallItem } from '@/shell/feed/homeWaterfall'
import { createLocalServer } from '../index'

const server = createLocalServer({ log: false })
let origin: string
beforeAll(async () => void (origin = await server.listen()))
afterAll(() => server.close())

/** Everything that a tab has, page by page, as the app asks for it. */
async function readAll(key: FeedTabKey) {
  const all: WaterfallItem[] = []
  let progress = startOfFeed()
  let listing: StudyCursor | undefined
  // At most 99 pages: a cursor that doesn't move on ends in the error below instead of an endless
  // loop.
  for (let page = 1; page < 100; page++) {
    const fields = homeWaterfallFields(page, feedTabs[key], progress, listing)
    // The round trip through JSON drops undefined fields, which `URLSearchParams` would send as
    // the text "undefined".
    const query = new URLSearchParams(JSON.parse(JSON.stringify({ regionId: '370102', ...fields })))
    const reply = await fetch(`${origin}/client/homeWaterfall/query?${query}`)
    const items = ((await reply.json()) as { data: { waterfallItems: WaterfallItem[] } }).data.waterfallItems
    if (!items.length) return all
    all.push(...items)
    progress = advance(progress, items, feedTabs[key])
    listing = personalStudyCursor(items, listing)
  }
  throw new Error(`${key} has no end`)
}

test.each<[FeedTabKey, number[]]>([
  ['tab1', [1, 2, 3, 4, 6, 7, 8, 9, 10, 11]],
  ['tab2', [2]],
  ['tab9', [9]],
  ['tab10', [10]],
  ['tab3', [1]],
  ['tab8', [3, 4, 6, 7]],
])('%s gives its kinds, each item once and the newest first', async (key, kinds) => {
  const items = await readAll(key)
  expect([...new Set(items.map(({ type }) => Number(type)))].sort((one, other) => one - other)).toEqual(kinds)
  // The id alone is not enough, because a highlight has the id of a title that can also come under
  // its own type.
  expect(new Set(items.map(({ type, id }) => `${type}-${id}`)).size).toBe(items.length)
  // Items without a `lastActiveTime`, such as highlights and study listings, fall out here, so
  // only the others are checked for order.
  const times = items.flatMap(({ extendFields }) => extendFields?.lastActiveTime ?? [])
  expect(times).toEqual(times.toSorted().reverse())
})

test('what its author keeps to himself or a pavilion to its circle is not in the feed', async () => {
  // The three notes are each hidden by a different cause, so one that shows up tells which check
  // has failed.
  const [own, circle, refused] = server.db.bookNotes.filter(({ noteType }) => noteType === 1)
  own!.privacyStatus = 1
  Object.assign(circle!, { privacyStatus: 3, privacyScope: '001' })
  refused!.status = 3
  const ids = (await readAll('tab4')).map(({ id }) => id)
  for (const note of [own!, circle!, refused!]) expect(ids).not.toContain(note.id)
})

test("a circle's feed leaves out private posts written in it, and an organisation's is for its members", async () => {
  const [own, open, inside] = server.db.bookNotes.filter(({ noteType }) => noteType === 4)
  Object.assign(own!, { privacyStatus: 1, privacyScope: 'O001' })
  Object.assign(open!, { privacyStatus: 2, privacyScope: 'O001', status: 2 })
  Object.assign(inside!, { privacyStatus: 3, privacyScope: 'O001' })
  const reply = await fetch(`${origin}/client/homeWaterfall/query?homeWaterfallType=6&organizeId=O001`)
  // `toMatchObject` compares the length of arrays, so this also proves that the other two posts
  // are absent.
  expect(await reply.json()).toMatchObject({ data: { waterfallItems: [{ id: open!.id }] } })
})
