import { momentOf, type DateText } from '@/foundation/format/dates'
import { imageIds } from '@/foundation/format/images'
import { twoDigits } from '@/foundation/format/text'

/** A group buy: an offer of several titles that gets cheaper when enough people join. */
export interface GroupActivity {
  id: string
  groupName: string
  /** The offer's titles as one text. */
  categoryNames: string
  /** Picture ids of the titles, joined by commas. */
  categoryImages?: string
  minGroupPrice: number
  totalFixedPrice: number
  groupStartTime: string
  groupEndTime: string
}

interface StackedCover {
  img: string
  /** Height and offset in rpx. */
  imgheight: number
  imgright: number
  zindex: number
}

/** A group buy as its card shows it. */
export interface ShownGroupActivity extends GroupActivity {
  imgStyle: StackedCover[]
  /** What is left of it, renewed once a second. */
  end_time1: string
}

/** Covers that overlap: each further one is smaller and lies behind the one before. */
export const coverStack = (categoryImages?: string | null): StackedCover[] =>
  imageIds(categoryImages).map((img, at, all) => ({
    img,
    imgheight: 172 - 20 * at,
    imgright: -10 * at,
    zindex: all.length - at,
  }))

/** "26 : 04 : 09"; the hours run on past a day. */
export function groupTimeLeft(groupEndTime: DateText, now = Date.now()) {
  const left = Math.max(0, Math.floor((momentOf(groupEndTime) - now) / 1000)) || 0
  return [Math.floor(left / 3600), Math.floor(left / 60) % 60, left % 60].map(twoDigits).join(' : ')
}

export const showGroupActivity = (offer: GroupActivity, now = Date.now()): ShownGroupActivity => ({
  ...offer,
  imgStyle: coverStack(offer.categoryImages),
  end_time1: groupTimeLeft(offer.groupEndTime, now),
})
