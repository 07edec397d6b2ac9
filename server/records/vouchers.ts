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
  /** 1 for rents, 2 for freight, 3 for goods, 4 for new books */
  usageAmountRange: 1 | 2 | 3 | 4
  /** The face value, and the least that an order must come to; yuan. */
  limitSmall: number
  orderLimitMoney: number
  startTime: string
  endTime: string
  /** 1 not used yet, 2 used, 3 expired */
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
  remaining: number
  createTime: string
  endTime: string
  /** 3 not used yet, 4 partly, 5 spent, 6 being given away, 7 expired */
  status: 3 | 4 | 5 | 6 | 7
  imageId: string
  remark: string
}

const newCoupon = (given: Partial<Coupon>, random?: Random): Coupon => ({
  couponId: newId('YH', random),
  userId: 'U1001',
  name: '借阅满减券',
  usageAmountRange: 1,
  limitSmall: 3,
  orderLimitMoney: 0,
  startTime: daysFromNow(-10),
  endTime: daysFromNow(20),
  status: 1,
  ruleRemark: '1.每单限用一张\r\n2.不与享豆同时使用',
  ...given,
})

/** A coupon that a reader can use from now on. */
export function giveCoupon(db: Db, given: Partial<Coupon> & { userId: string }) {
  const coupon = newCoupon({ startTime: timeText(), ...given })
  db.coupons.push(coupon)
  return coupon
}

records('coupons', (_db, random) => {
  const coupon = (given: Partial<Coupon>) => newCoupon(given, random)
  return [
    coupon({ name: '新人阅读券', limitSmall: 10, orderLimitMoney: 20 }),
    coupon({ limitSmall: 2, endTime: daysFromNow(0.4) }),
    coupon({ limitSmall: 3, orderLimitMoney: 5 }),
    coupon({ name: '运费抵扣券', usageAmountRange: 2, limitSmall: 5 }),
    coupon({ name: '新书免费领', usageAmountRange: 4, limitSmall: 0 }),
    coupon({ name: '春日阅读券', status: 3, startTime: daysFromNow(-60), endTime: daysFromNow(-30) }),
    coupon({ name: '饮品兑换券', usageAmountRange: 3, limitSmall: 12, ruleRemark: '到店出示二维码兑换' }),
    coupon({ name: '运费抵扣券', usageAmountRange: 2, limitSmall: 5, status: 2 }),
  ]
})

export const newCard = (given: Partial<Card> & Pick<Card, 'parValue'>, random?: Random): Card => ({
  id: orderNumber(random),
  userId: 'U1001',
  seriesName: '四季阅读卡',
  remaining: given.parValue,
  createTime: timeText(),
  endTime: daysFromNow(365),
  status: 3,
  imageId: '',
  remark: '可用于支付借阅费用，不可兑换现金。',
  ...given,
})

records('cards', (_db, random) => {
  const card = (given: Parameters<typeof newCard>[0]) =>
    newCard({ createTime: daysFromNow(-40), endTime: daysFromNow(325), ...given }, random)
  return [
    card({ parValue: 50 }),
    card({ seriesName: '亲子阅读卡', parValue: 30, remaining: 1.5, status: 4 }),
    card({ parValue: 20, remaining: 0, status: 5 }),
    card({ parValue: 100, status: 7, createTime: daysFromNow(-400), endTime: daysFromNow(-35) }),
  ]
})

const running = ({ startTime, endTime }: { startTime: string; endTime: string }) =>
  timeOf(startTime) <= Date.now() && timeOf(endTime) > Date.now()

/** A user's coupon that can take something off an amount. */
export const couponFor = (db: Db, userId: string, couponId: string, kind: number, amount: number) =>
  db.coupons.find(
    (coupon) =>
      coupon.couponId === couponId &&
      coupon.userId === userId &&
      coupon.usageAmountRange === kind &&
      coupon.status === 1 &&
      coupon.orderLimitMoney <= amount &&
      running(coupon),
  )

/** The cards that a user can pay with. */
export const usableCards = (db: Db, userId: string) =>
  db.cards.filter(
    ({ createTime, ...card }) =>
      card.userId === userId &&
      card.status !== 6 &&
      card.remaining > 0 &&
      running({ startTime: createTime, ...card }),
  )
