import type { Amount } from '@/foundation/money'
import { positive, type FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import type { Db } from '../framework/records'
import { get, paged, post, refuse } from '../framework/routes'
import { timeOf } from '../framework/time'
import { needKeeper } from '../management/keepers'
import type { User } from '../records/users'
import { couponFor, type Coupon } from '../records/vouchers'

/** What a checkout hands back of its price: of a loan, of used copies or of new books. */
interface AskedFee extends FeeCalculateDetail {
  orderFee?: Amount
  realPrice?: Amount
  usageAmountRange?: number | string
}

/** A reader's coupons of a kind that can still be used one day, those for this fee first. */
function couponsFor(db: Db, { userId }: User, fee: AskedFee, kind: number) {
  const amount = positive(kind === 2 ? fee.transFee : (fee.realRent ?? fee.orderFee ?? fee.realPrice))
  return db.coupons
    .filter(
      (coupon) =>
        coupon.userId === userId &&
        coupon.usageAmountRange === kind &&
        coupon.status === 1 &&
        timeOf(coupon.endTime) > Date.now(),
    )
    .map((coupon) => ({
      ...coupon,
      availableStatus: amount && couponFor(db, userId, coupon.couponId, kind, amount) ? 1 : 2,
    }))
    .sort((one, other) => one.availableStatus - other.availableStatus || other.limitSmall - one.limitSmall)
}

for (const order of ['borrow', 'secondOrder', 'newOrder']) {
  post<AskedFee>(`/client/coupon/${order}ListAvailableCouponCount`, ({ db, user, body }) => {
    const count = (kind: number) =>
      couponsFor(db, user, body, kind).filter(({ availableStatus }) => availableStatus === 1).length
    return { readCouponCount: count(1), transportCouponCount: count(2), newBookCouponCount: count(4) }
  })

  post<AskedFee>(`/client/coupon/${order}ListAvailableCouponList`, ({ db, user, body, fields }) =>
    paged(couponsFor(db, user, body, Number(body.usageAmountRange)), fields),
  )
}

const statusOf = ({ status, endTime }: Coupon) => (status === 1 && timeOf(endTime) < Date.now() ? 3 : status)

/** The wallet's list, newest first. */
get('/client/coupon/query', ({ db, user, fields }) =>
  paged(
    db.coupons
      .map((coupon) => ({ ...coupon, status: statusOf(coupon) }))
      .filter(({ userId, status }) => userId === user.userId && status === Number(fields.status))
      .reverse(),
    fields,
  ),
)

/** A keeper scans the reader's goods coupon and hands over what it stands for. */
get('/client/coupon/useGoodCoupon', ({ db, user, fields }) => {
  const coupon = db.coupons.find(({ couponId }) => couponId === fields.couponId)
  if (coupon?.usageAmountRange !== 3) refuse('商品券不存在')
  needKeeper(user)
  if (coupon.status === 2) refuse('商品券已使用')
  if (statusOf(coupon) === 3) refuse('商品券已过期')
  coupon.status = 2
})
