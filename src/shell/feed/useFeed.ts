import { getData, success } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { usePagedList } from '@/foundation/async/usePagedList'
import { personalStudyCursor, type StudyCursor } from '../cards/studyListing'
import { cardKey, toFeedCard, type FeedCard } from './feedCard'
import {
  advance,
  feedTypes,
  homeWaterfallFields,
  startOfFeed,
  type FeedFilter,
  type FeedType,
  type WaterfallItem,
} from './homeWaterfall'

const knownTypes: readonly FeedType[] = Object.values(feedTypes)

/**
 * The mixed feed of the server as a paged list. After a change of what `filter` gives, `reload({ clear: true })`
 * starts again. `scope` narrows it to a pavilion (`warehouseCode`) or an organisation (`organizeId`, `groupCount`).
 */
export function useFeed<Filter extends FeedFilter>(filter: () => Filter, scope: () => object = () => ({})) {
  let progress = startOfFeed()
  let seen = new Set<string>()
  /** The listing cursor is kept per filter until the feed restarts. */
  const personalListingCursors = new Map<Filter, StudyCursor>()

  async function getWaterFullData(pageNum: number) {
    if (pageNum === 1) [progress, seen] = [startOfFeed(), new Set()]
    const asked = progress
    const own = filter()
    const listing = personalListingCursors.get(own)
    const fields = { ...homeWaterfallFields(pageNum, own, asked, listing), ...scope() }
    const reply = await getData<{ waterfallItems?: WaterfallItem[] }>('/client/homeWaterfall/query', fields)
    // A response from before a restart must not advance the cursor.
    if (!success(reply) || asked !== progress) return undefined
    const items = rowsIn(reply.data?.waterfallItems).filter(
      ({ type }) => !own.dropped?.some((kind) => kind === Number(type)),
    )
    progress = advance(asked, items, own)
    const cursor = personalStudyCursor(items, listing)
    if (cursor) personalListingCursors.set(own, cursor)

    // A newer server may send kinds for which this app has no card.
    const cards = items.map(toFeedCard).filter(({ type }) => knownTypes.includes(type))
    // The server rounds cursor times, so the last cards can repeat indefinitely.
    const hasNextPage = cards.some((card) => !seen.has(cardKey(card)))
    cards.forEach((card) => seen.add(cardKey(card)))
    return { ...reply, data: { list: cards, hasNextPage } }
  }

  const list = usePagedList<FeedCard>(getWaterFullData, { key: cardKey })
  return { ...list, forgetListings: () => personalListingCursors.clear() }
}
