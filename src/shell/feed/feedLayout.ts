import type { FeedCard } from './feedCard'
import { feedTypes, type FeedType } from './homeWaterfall'

/** Sizes of the cards as a page gives them, in rpx texts. */
export interface CardStyle {
  width: string
  /** The picture's height where a book stands in it, and where a photo fills it. */
  bookHeight: string
  activityHeight: string
}

export const wideCards: CardStyle = { width: '343rpx', bookHeight: '338rpx', activityHeight: '446rpx' }
/** Beside a menu. */
export const narrowCards: CardStyle = { width: '253rpx', bookHeight: '333rpx', activityHeight: '333rpx' }

export const gap = 16
const textSize = 27
const lineHeight = 40

/** Height of a card's text apart from its title lines: the padding plus each type's details, in rpx. */
const padding = 34
const details: Record<FeedType, number> = {
  [feedTypes.activity]: 42,
  [feedTypes.title]: 80,
  [feedTypes.note]: 54,
  [feedTypes.review]: 134,
  [feedTypes.picture]: 54,
  [feedTypes.excerpt]: 54,
  [feedTypes.clockIn]: 54,
  [feedTypes.highlight]: 80,
  [feedTypes.audiobook]: 42,
  [feedTypes.goods]: 48,
  [feedTypes.listing]: 132,
}

const withBook: readonly FeedType[] = [
  feedTypes.title,
  feedTypes.review,
  feedTypes.highlight,
  feedTypes.audiobook,
]
export const hasBook = (type: FeedType) => withBook.includes(type)

const posts: readonly FeedType[] = [
  feedTypes.note,
  feedTypes.review,
  feedTypes.picture,
  feedTypes.excerpt,
  feedTypes.clockIn,
]
/** Written by a reader, whom its card names. */
export const isPost = (type: FeedType) => posts.includes(type)

export interface PlacedCard {
  card: FeedCard
  column: 0 | 1
  /** From the top of the columns, in rpx. */
  top: number
  height: number
  /** How many lines the title takes. */
  lines: number
}

/** The most that one column may run ahead (about one card) before the alternation is broken. */
const uneven = 600

/**
 * Places cards alternately in two columns. Heights are computed from the data, so that loading images or appending a
 * page never moves a card. `enlarged` is how much larger the phone draws all letters.
 */
export function placeCards(cards: readonly FeedCard[], style: CardStyle, enlarged = 1) {
  const [width, bookHeight, activityHeight] = [style.width, style.bookHeight, style.activityHeight].map(
    parseFloat,
  )
  const perLine = (width! - 2 * sidePadding(style)) / (textSize * enlarged)
  const ends: [number, number] = [0, 0]
  const placed = cards.map((card, index): PlacedCard => {
    const turn = (index % 2) as 0 | 1
    const other = (1 - turn) as 0 | 1
    const column = ends[turn] - ends[other] > uneven ? other : turn
    const lines = card.title && textWidth(card.title) > perLine ? 2 : 1
    const picture = hasBook(card.type) ? bookHeight! : activityHeight!
    // A campaign has no time.
    const below = card.type === feedTypes.activity && !card.extendFields.activityTime ? 0 : details[card.type]
    const height = picture + (padding + lines * lineHeight + below) * enlarged
    const top = ends[column]
    ends[column] += height + gap
    return { card, column, top, height, lines }
  })
  return { placed, height: Math.max(...ends) }
}

export const sidePadding = ({ width }: CardStyle) => (parseFloat(width) < 300 ? 14 : 20)

const narrow = /[\x20-\x7e]/
const thin = /[ !'(),.:;Iijl|]/

/** Estimated text width in em; uncertain characters count as wide. */
function textWidth(text: string) {
  let width = 0
  for (const sign of text)
    width += !narrow.test(sign) ? 1 : thin.test(sign) ? 0.35 : /[A-Z@%&mw]/.test(sign) ? 0.8 : 0.6
  return width
}
