/*
 * Issues coupons and reading cards and decides which of them a user can pay with at this moment.
 * Each kind has a factory that fills in defaults, used by the seeds with their own random source
 * and open to later calls without one. The two lookups at the end combine ownership, state, money
 * and the span of validity, which they share through one test.
 */
import { cardStatus } from '@/wallet/shared/card'
import { couponKind, couponStatus, isUnused } from '@/wallet/shared/coupon'
import { newId, orderNumber } from '../framework/ids'
import type { Random } from '../framework/random'
import { records, type Db } from '../framework/records'
import { daysFromNow, timeOf, timeText } from '../framework/time'

declare module '../framework/records' {
  interface Db {
    coupons: Coupon[]
    cards: Card[]
  }
}

export interface Coupon {
  couponId: string
  userId: string
  name: string
  /** See `couponKind`. */
  usageAmountRange: 1 | 2 | 3 | 4
  /** The face value, and the least that an order must come to; yuan. */
  limitSmall: number
  /**
   * Zero sets no minimum. A limit of 20 admits an order of exactly 20 but not one of 19.9.
   */
  orderLimitMoney: number
  startTime: string
  endTime: string
  /** See `couponStatus`. */
  status: 1 | 2 | 3
  ruleRemark: string
}

/** A reading card with money on it. */
export interface Card {
  /** The number on the card. */
  id: string
  userId: string
  seriesName: string
  parValue: number
  /**
   * What is left of `parValue`; at zero the card can no longer pay, whatever its status says.
   */
  remaining: number
  /**
   * Also the start of validity: usableCards passes it on as `startTime`.
   */
  createTime: string
  endTime: string
  /** See `cardStatus`. */
  status: 3 | 4 | 5 | 6 | 7
  imageId: string
  remark: string
}

/**
 * The defaults run from ten days ago to twenty days ahead, so a coupon is valid at once unless
 * `given` moves its dates.
 */
const newCoupon = (given: Partial<Coupon>, random?: Random): Coupon => ({
  couponId: newId('YH', random),
  userId: 'U1001',
  name: '借阅满减券',
  usageAmountRange: couponKind.reading,
  limitSmall: 3,
  orderLimitMoney: 0,
  startTime: daysFromNow(-10),
  endTime: daysFromNow(20),
  status: couponStatus.unused,
  ruleRemark: '1.每单限用一张\r\n2.不与享豆同时使用',
  ...given,
})

/** A coupon that a reader can use from now on. */
export function giveCoupon(db: Db, given: Partial<Coupon> & { userId: string }) {
  // Replaces the default start of ten days ago with the present. `given` follows and may still set
  // another start, and its required `userId` displaces the default owner.
  const coupon = newCoupon({ startTime: timeText(), ...given })
  db.coupons.push(coupon)
  return coupon
}

records('coupons', (_db, random) => {
  // Binds the seed's random source, so the ids of all sample coupons are drawn from it.
  const coupon = (given: Partial<Coupon>) => newCoupon(given, random)
  return [
    coupon({ name: '新人阅读券', limitSmall: 10, orderLimitMoney: 20 }),
    coupon({ limitSmall: 2, endTime: daysFromNow(0.4) }),
    coupon({ limitSmall: 3, orderLimitMoney: 5 }),
    coupon({ name: '运费抵扣券', usageAmountRange: couponKind.freight, limitSmall: 5 }),
    coupon({ name: '新书免费领', usageAmountRange: couponKind.newBook, limitSmall: 0 }),
    coupon({
      name: '春日阅读券',
      status: couponStatus.expired,
      startTime: daysFromNow(-60),
      endTime: daysFromNow(-30),
    }),
    coupon({
      name: '饮品兑换券',
      usageAmountRange: couponKind.goods,
      limitSmall: 12,
      ruleRemark: '到店出示二维码兑换',
    }),
    coupon({
      name: '运费抵扣券',
      usageAmountRange: couponKind.freight,
      limitSmall: 5,
      status: couponStatus.used,
    }),
  ]
})

/**
 * `parValue` is required because `remaining` starts from it; a partly used card passes its own
 * `remaining` as well.
 */
export const newCard = (given: Partial<Card> & Pick<Card, 'parValue'>, random?: Random): Card => ({
  id: orderNumber(random),
  userId: 'U1001',
  seriesName: '四季阅读卡',
  remaining: given.parValue,
  createTime: timeText(),
  endTime: daysFromNow(365),
  status: cardStatus.unused,
  imageId: '',
  remark: '可用于支付借阅费用，不可兑换现金。',
  ...given,
})

records('cards', (_db, random) => {
  // Backdates the cards by 40 days but keeps the span of a year, 40 + 325 = 365 days. The expired
  // card keeps it too, from 400 to 35 days ago.
  const card = (given: Parameters<typeof newCard>[0]) =>
    newCard({ createTime: daysFromNow(-40), endTime: daysFromNow(325), ...given }, random)
  return [
    card({ parValue: 50 }),
    card({ seriesName: '亲子阅读卡', parValue: 30, remaining: 1.5, status: cardStatus.partlyUsed }),
    card({ parValue: 20, remaining: 0, status: cardStatus.spent }),
    card({
      parValue: 100,
      status: cardStatus.expired,
      createTime: daysFromNow(-400),
      endTime: daysFromNow(-35),
    }),
  ]
})

/**
 * The start is included and the end is not: something that starts this very millisecond is valid,
 * something that ends in it no longer is. For cards these dates decide about expiry, since
 * usableCards doesn't look at the expired status.
 */
const running = ({ startTime, endTime }: { startTime: string; endTime: string }) =>
  timeOf(startTime) <= Date.now() && timeOf(endTime) > Date.now()

/** A user's coupon that can take something off an amount. */
export const couponFor = (db: Db, userId: string, couponId: string, kind: number, amount: number) =>
  db.coupons.find(
    (coupon) =>
      coupon.couponId === couponId &&
      coupon.userId === userId &&
      coupon.usageAmountRange === kind &&
      isUnused(coupon) &&
      coupon.orderLimitMoney <= amount &&
      running(coupon),
  )

/** The cards that a user can pay with. */
export const usableCards = (db: Db, userId: string) =>
  db.cards.filter(
    ({ createTime, ...card }) =>
      card.userId === userId &&
      card.status !== cardStatus.beingGiven &&
      card.remaining > 0 &&
      running({ startTime: createTime, ...card }),
  )
