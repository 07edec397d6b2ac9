/*
 * Offers each reader one coupon per calendar month and tells whether it is taken or used. No claim
 * is stored apart from the coupon: `benefitOf` searches `db.coupons` for it, and the claim route
 * calls it before and after giving.
 */
import { couponStatus } from '@/wallet/shared/coupon'
import { records, type Db } from '../framework/records'
import { get, post, refuse, remove } from '../framework/routes'
import { timeText } from '../framework/time'
import type { User } from '../records/users'
import { giveCoupon } from '../records/vouchers'

declare module '../framework/records' {
  interface Db {
    /** The phone numbers of those who are still to be greeted with the benefit. */
    benefitWelcomes: string[]
  }
}

// A newcomer: log in with this number to see the welcome.
records('benefitWelcomes', () => ['13800000077'])

const activityId = 'RB1'
/**
 * Also the mark by which a claimed coupon is recognised; changing it would make this month's
 * claims go unnoticed.
 */
const name = '每月阅读好礼'

const endOfMonth = () => {
  const now = new Date()
  // Day 0 of the next month is the last day of this one; in December month 12 rolls over into the
  // next year and day 0 gives 31 December.
  return timeText(new Date(now.getFullYear(), now.getMonth() + 1, 0, 23, 59, 59))
}

/** Once a month every reader may have a coupon. */
function benefitOf(db: Db, { userId }: User) {
  const monthEnd = endOfMonth()
  const claimed = db.coupons.find(
    (coupon) => coupon.userId === userId && coupon.name === name && coupon.endTime === monthEnd,
  )
  const coupon = claimed && {
    couponId: claimed.couponId,
    amount: claimed.limitSmall,
    used: claimed.status === couponStatus.used,
    endTime: claimed.endTime,
  }
  return { activityId, state: 'running', canClaim: !claimed, monthlyClaimed: !!claimed, monthEnd, coupon }
}

get('/client/readingBenefit/status', ({ db, user }) => benefitOf(db, user))

post('/client/readingBenefit/claim', ({ db, user, fields }) => {
  if (fields.id !== activityId) refuse('活动不存在')
  const { canClaim, monthEnd: endTime } = benefitOf(db, user)
  if (!canClaim) refuse('本月已领取')
  const ruleRemark = '1.仅限抵扣借阅费\r\n2.不与享豆同时使用'
  giveCoupon(db, { userId: user.userId, name, limitSmall: 5, endTime, ruleRemark })
  return benefitOf(db, user)
})

post('/client/readingBenefit/welcome', ({ db, user: { mobile } }) => {
  // Read before the number is removed, so the welcome shows once.
  const show = db.benefitWelcomes.includes(mobile)
  remove(db.benefitWelcomes, mobile)
  return { show, activityId }
})
