import { imageAddresses, type ImageValue } from '@/foundation/format/images'
import { onefixed, orZero, type Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { reviewDate } from '../../common/dateTexts'

/** A buyer's review of an order, as the study's list gives it. */
export type StudyReview = Sparse<{
  id: string
  buyerName: string
  buyerImage: string
  /** 0 to 10 */
  overallScore: Amount
  /** A list, its JSON text, or joined by commas. */
  reviewTags: string | string[]
  content: string
  imageIds: ImageValue
  createTime: string
  sellerReply: string
  productName: string
}>

/** What the review of an order sends. */
export interface NewStudyReview {
  orderId: string
  /** Both 1 to 5. */
  productMatchScore: number
  tradeExperienceScore: number
  reviewTags: string
  content: string
  /** JSON text of at most three ids. */
  imageIds: string
  anonymous: boolean
}

export type RatingSummary = Sparse<{
  bookstoreName: string
  /** 0 to 10 */
  ratingScore: Amount
  ratingCount: Amount
  /** The number of ratings by stars. */
  distribution: Record<number, Amount>
}>

export const longestText = 200

const scoreTexts = ['非常不满意', '不满意', '一般', '比较满意', '非常满意']

const starsOf = (score: Amount, least: number) => Math.min(5, Math.max(least, Math.round(orZero(score) / 2)))

function entriesOf(value: StudyReview['reviewTags']): unknown {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value)
  } catch {
    return value.split(',')
  }
}

export function parseList(value: StudyReview['reviewTags']) {
  const entries = entriesOf(value)
  return Array.isArray(entries) ? entries.flatMap((entry) => String(entry ?? '').trim() || []) : []
}

export function mapReview(review: StudyReview) {
  const stars = starsOf(review.overallScore, 1)
  return {
    id: review.id,
    name: review.buyerName || '书友',
    avatar: review.buyerImage,
    stars,
    scoreText: scoreTexts[stars - 1],
    tags: parseList(review.reviewTags),
    content: review.content ?? '',
    images: imageAddresses(review.imageIds),
    date: reviewDate(review.createTime),
    sellerReply: review.sellerReply ?? '',
    productName: review.productName || '订单商品',
  }
}

export type ReviewRow = ReturnType<typeof mapReview>

export function mapSummary({ ratingScore, ratingCount, distribution }: RatingSummary) {
  const score = onefixed(orZero(ratingScore))
  const reviewCount = orZero(ratingCount)
  const rows = [5, 4, 3, 2, 1].map((stars) => ({
    stars,
    percent: reviewCount ? (orZero(distribution?.[stars]) * 100) / reviewCount : 0,
  }))
  return { score, stars: starsOf(score, 0), reviewCount, rows }
}

export type Rating = ReturnType<typeof mapSummary>
