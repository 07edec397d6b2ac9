import type { ImageValue } from '@/foundation/format/images'
import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { _statusBookReview } from '@/foundation/status/statusNames'

// What the cards read of their records.

type Count = number | string

/** A note, creation, picture post, excerpt, clock-in or booklist. */
export type SharedPost = Sparse<{
  id: string | number
  userImage: string
  userName: string
  title: string
  comment: string
  /** Of a booklist. */
  description: string
  imageId: ImageValue
  categoryId: string
  categoryName: string
  /** 1: a reading clock-in, which shows statistics. */
  punchClockType: Count
}>

/** A title with a reader's recommendation of it. */
export type Recommendation = Sparse<{
  /** The review's; none before the first save. */
  id: string
  categoryId: string
  categoryName: string
  author: string
  /** The cover's address. */
  booksImg: string
  rent: Amount
  discount: Amount
  defaultDiscount: Amount
  contentIntroduction: string
  userImage: string
  userName: string
  /** The grade from 0 to 4; -1 without a recommendation. */
  starselect: number
  comment: string
}>

export interface SavedRecommendation {
  id?: string
  starselect: number
  comment: string
}

export const gradeOf = ({ starselect }: Recommendation) =>
  _statusBookReview[starselect ?? -1] ? Number(starselect) : -1

/** An address that ends in "=" names no image. */
export const coverOf = ({ booksImg }: Recommendation) => (booksImg && !booksImg.endsWith('=') ? booksImg : '')

/** A scene holds 32 characters, so a title's code carries only the digits of the UUID in its id. */
export const titleScene = (categoryId?: string | null) => categoryId?.slice(2).replaceAll('-', '')

/** What a reading clock-in says of the days and minutes that are switched on. */
export function clockSentence(days: Count | undefined, minutes: Count | undefined, comma: string) {
  const parts = []
  if (days !== undefined) parts.push(`我在“Pagora”累计阅读打卡${days}天`)
  if (minutes !== undefined) parts.push(`今日阅读${minutes}分钟`)
  return parts.join(comma)
}

/** A referral title. */
export type MessengerTitle = Sparse<{ messengerShareImageId: string; imageId: string; shareNum: Count }>

export type PointsGrade = Sparse<{
  level: Count
  title: string
  /** The badge. */
  imageId: string
  point: Count
  userImage: string
  userName: string
  /** How much of the grade is reached, from 0 to 1. */
  pointbi: Count
}>

export type SharedReader = Sparse<{
  userName: string
  userImage: string
  introduction: string
  fans: Count
  follow: Count
}>

export type SharedBook = Sparse<
  Record<'categoryName' | 'author' | 'smallImgId' | 'frontImgId' | 'qualifiedImg', string>
>

export type ReaderCounter = Sparse<{
  name: string
  value: Count
  zhanshi: Count
}>

/** The reader lets others see it. */
export const isShown = ({ zhanshi }: ReaderCounter) => Number(zhanshi) === 1

export interface PersonalPage {
  shizhedata?: SharedReader | null
  sharelist?: readonly SharedBook[] | null
  optionsList?: readonly ReaderCounter[] | null
  /** Above 0 when the counters are drawn. */
  optionsLength?: number | null
}

export type StudyGoods = Sparse<
  Record<'name' | 'condition' | 'delivery' | 'deliveryText', string> &
    Record<'cover' | 'goodsImg' | 'productImg' | 'goodsCover' | 'imageUrl', string> & {
      price: Amount
      images: readonly string[]
    }
>

export interface PersonalStudy {
  shizhedata?: SharedReader | null
  roomName?: string | null
  roomBackground?: string | null
  roomIntroduction?: string | null
  /** "active", "resting", "closed" or "restricted" */
  roomStatus?: string | null
  saleProducts?: readonly StudyGoods[] | null
  saleCount?: Count | null
  sharedCount?: Count | null
  noteCount?: Count | null
  ratingScore?: Count | null
  completedOrderCount?: Count | null
}
