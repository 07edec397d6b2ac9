import { isUsable } from '@/basket/pickers/coupon'
import type { Amount } from '@/foundation/money'
import { positive, type FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { couponKind, couponStatus, isKind, isUnused } from '@/wallet/shared/coupon'
import { no, yes } from '../framework/codes'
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
  const amount = positive(
    kind === couponKind.freight ? fee.transFee : (fee.realRent ?? fee.orderFee ?? fee.realPrice),
  )
  return db.coupons
    .filter(
      (coupon) =>
        coupon.userId === userId &&
        coupon.usageAmountRange === kind &&
        isUnused(coupon) &&
        timeOf(coupon.endTime) > Date.now(),
    )
    .map((coupon) => ({
      ...coupon,
      availableStatus: amount && couponFor(db, userId, coupon.couponId, kind, amount) ? yes : no,
    }))
    .sort((one, other) => one.availableStatus - other.availableStatus || other.limitSmall - one.limitSmall)
}

for (const order of ['borrow', 'secondOrder', 'newOrder']) {
  post<AskedFee>(`/client/coupon/${order}ListAvailableCouponCount`, ({ db, user, body }) => {
    const count = (kind: number) => couponsFor(db, user, body, kind).filter(isUsable).length
    return {
      readCouponCount: count(couponKind.reading),
      transportCouponCount: count(couponKind.freight),
      newBookCouponCount: count(couponKind.newBook),
    }
  })

  post<AskedFee>(`/client/coupon/${order}ListAvailableCouponList`, ({ db, user, body, fields }) =>
    paged(couponsFor(db, user, body, Number(body.usageAmountRange)), fields),
  )
}

const statusOf = (coupon: Coupon) =>
  isUnused(coupon) && timeOf(coupon.endTime) < Date.now() ? couponStatus.expired : coupon.status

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
  if (!coupon || !isKind(coupon, 'goods')) refuse('商品券不存在')
  needKeeper(user)
  if (coupon.status === couponStatus.used) refuse('商品券已使用')
  if (statusOf(coupon) === couponStatus.expired) refuse('商品券已过期')
  coupon.status = couponStatus.used
})
