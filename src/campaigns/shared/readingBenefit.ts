import { shownDate } from '@/foundation/format/dates'
import { openPage } from '@/runtime/pages'

export interface BenefitCoupon {
  couponId: string
  /** Yuan. */
  amount?: number | null
  used?: boolean
  endTime?: string | null
}

/** The state of the reader's free reading coupon of the month. */
export interface ReadingBenefit {
  activityId?: string
  /** "ended", "sold_out", or anything else while the campaign runs; empty when there is nothing to show. */
  state?: string | null
  canClaim?: boolean
  monthlyClaimed?: boolean
  /** Until when a coupon that is claimed now can be used. */
  monthEnd?: string | null
  coupon?: BenefitCoupon | null
}

/** Opens the points mall on its reading coupons. */
export const goReadingExchange = () => openPage('/pages/index/index', { state: 2, mallCategory: '阅读权益' })

/** "2025-03-05 23:59:59" as "2025年3月5日", "3月5日" with this year; anything else as it is. */
export function formatBenefitExpiry(given?: string | null) {
  const text = shownDate(given)
  if (/^\d{1,2}月\d{1,2}日$/.test(text)) return `${new Date().getFullYear()}年${text}`
  const [, year, month, day] = /^(\d{4})[年./-](\d{1,2})[月./-](\d{1,2})/.exec(text) ?? []
  return year ? `${year}年${Number(month)}月${Number(day)}日` : text
}
