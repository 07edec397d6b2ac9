/*
 * Gives each reader a campaign's gift at most once, while the campaign runs and stock lasts. Both
 * the status route and the receiving route go through `giftFor`, so they refuse for the same
 * reasons. Stock and takers live together in `db.campaignGifts`, and the coupon query finds a
 * reader's coupon through the takers.
 */
import { couponKind } from '@/wallet/shared/coupon'
import { records, type Db } from '../framework/records'
import { get, refuse, type Call } from '../framework/routes'
import { timeOf } from '../framework/time'
import { giveCoupon, type Coupon } from '../records/vouchers'
import { addToBalance, nameTypes } from '../wallet/ledger'
import { planOf } from './activityPlan'

declare module '../framework/records' {
  interface Db {
    /** By campaign. */
    campaignGifts: Record<string, CampaignGift>
  }
}

/** What a coupon campaign hands out: a coupon, or without one a subsidy. */
interface CampaignGift {
  yuan: number
  stock: number
  coupon?: Partial<Coupon>
  /**
   * A taker without `couponId` received the subsidy.
   */
  takers: { userId: string; couponId?: string }[]
}

// The keys must equal plan ids, since `giftFor` looks up both records with one id.
records('campaignGifts', () => ({
  AP3: { yuan: 6, stock: 500, coupon: { name: '共读阅读券' }, takers: [] },
  AP7: { yuan: 2.5, stock: 200, coupon: { name: '周末阅读券' }, takers: [] },
  AP8: {
    yuan: 12,
    stock: 50,
    coupon: { name: '饮品兑换券', usageAmountRange: couponKind.goods },
    takers: [],
  },
  AP9: { yuan: 3, stock: 100, takers: [] },
  AP10: { yuan: 10, stock: 0, coupon: { name: '阅读券' }, takers: [] },
}))

const takenBy = (db: Db, planId: string, userId: string) =>
  db.campaignGifts[planId]?.takers.find((taker) => taker.userId === userId)

/** The campaign's gift, if the reader may have it now. */
function giftFor({ db, user }: Call, planId: string) {
  const { activityStartTime = '', activityEndTime = '' } = planOf(db, planId)
  const gift = db.campaignGifts[planId]
  // Tested before the stock, so whoever took the last gift is told of having it, not that none are
  // left.
  if (takenBy(db, planId, user.userId)) refuse('您已领取过', '107004')
  if (!(timeOf(activityStartTime) < Date.now() && Date.now() < timeOf(activityEndTime)))
    refuse('不在活动时间内')
  return gift?.stock ? gift : refuse('券已全部领完', '107003')
}

// The gift is discarded; the caller learns only whether there is a refusal.
get('/client/activityPlan/activityJoinStatus', (call) => void giftFor(call, call.fields.activityId))

get('/client/activityPlan/receiveCouponByActivity', (call) => {
  const { db, fields } = call
  const { userId } = call.user
  const gift = giftFor(call, fields.id)
  const coupon = gift.coupon && giveCoupon(db, { ...gift.coupon, userId, limitSmall: gift.yuan })
  // AP9 has no coupon, so its 3 yuan go to the balance.
  if (!coupon)
    addToBalance(db, userId, gift.yuan, { kind: 'share', nameType: nameTypes.subsidy, orderId: fields.id })
  gift.stock--
  gift.takers.push({ userId, couponId: coupon?.couponId })
  return coupon ?? {}
})

get('/client/coupon/queryCouponByActivity', ({ db, user, fields }) => {
  const taken = takenBy(db, fields.activityId, user.userId)
  return db.coupons.filter(({ couponId }) => couponId === taken?.couponId)
})
