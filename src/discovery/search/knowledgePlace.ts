import { activeDate, type WaterfallItem } from '@/shell/feed/homeWaterfall'

/** Posts that can be searched: 3 notes, 4 reviews, 6 excerpts, 7 clock-ins. Each kind goes on from its own place. */
const kinds = { 3: 'Note', 4: 'Review', 7: 'Punch', 6: 'Snippet' } as const
type Kind = keyof typeof kinds
const names = Object.values(kinds)

export const postKinds = '3,4,6,7'

type PlaceField = `lastQuery${(typeof names)[number]}${'LastActiveTime' | 'ActiveSortUid'}`

/** How far the list has come. */
type KnowledgePlace = Record<PlaceField, string> & { preTotal: number }

export const startOfPosts = () =>
  ({
    preTotal: 0,
    ...Object.fromEntries(
      names.flatMap((name) => [
        [`lastQuery${name}LastActiveTime`, ''],
        [`lastQuery${name}ActiveSortUid`, ''],
      ]),
    ),
  }) as KnowledgePlace

/** Local time without leading zeros, but with all three digits of the milliseconds: "2024-3-5 9:7:3.045". */
function cursorTime(moment: string | number) {
  const date = activeDate(moment)
  const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-')
  const clock = [date.getHours(), date.getMinutes(), date.getSeconds()].join(':')
  return `${day} ${clock}.${String(date.getMilliseconds()).padStart(3, '0')}`
}

/** The place after a page that has come. */
export function placeAfter(place: KnowledgePlace, items: WaterfallItem[]): KnowledgePlace {
  const next = { ...place, preTotal: place.preTotal + items.length }
  for (const { type, extendFields } of items) {
    const name = kinds[Number(type) as Kind]
    if (!name || !extendFields) continue
    const { lastActiveTime, activeSortUid } = extendFields
    if (lastActiveTime) next[`lastQuery${name}LastActiveTime`] = cursorTime(lastActiveTime)
    if (activeSortUid) next[`lastQuery${name}ActiveSortUid`] = activeSortUid
  }
  return next
}
