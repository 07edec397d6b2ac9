import { mul } from '@/foundation/money'
import { discountStatus } from '@/foundation/records/bookWarehouse'
import { neverHadVip } from '@/foundation/records/vipStatus'
import { planTypes, svip, typeName, vip } from '@/wallet/membership/planCodes'
import { less } from '../framework/amounts'
import { records } from '../framework/records'
import { get, refuse } from '../framework/routes'
import { daysFromNow, timeOf } from '../framework/time'
import { isMember } from '../loans/orderLoanFees'
import type { User } from '../records/users'

declare module '../framework/records' {
  interface Db {
    vipDiscounts: VipDiscount[]
  }
}

/** A code with which a pavilion recommends the membership. */
interface VipDiscount {
  vipDiscountCode: string
  warehouseCode: string
  vipDiscountStartTime: string
  vipDiscountEndTime: string
  /** See `discountStatus`. */
  vipDiscountStatus: 1 | 2 | 3
}

records('vipDiscounts', () =>
  (
    [
      ['668899', '001', -30, 300],
      ['520520', '004', -90, -1],
    ] as const
  ).map(([vipDiscountCode, warehouseCode, start, end]) => ({
    vipDiscountCode,
    warehouseCode,
    vipDiscountStartTime: daysFromNow(start),
    vipDiscountEndTime: daysFromNow(end),
    vipDiscountStatus: discountStatus.active,
  })),
)

/** By a plan's `type`. */
export const planDays: Record<number, number> = {
  [planTypes.quarter]: 90,
  [planTypes.halfYear]: 180,
  [planTypes.year]: 365,
  [planTypes.month]: 30,
}

function plan(
  vipType: 1 | 2,
  duration: keyof typeof planTypes,
  originalPrice: number,
  discount: number | null,
  first = 0,
) {
  const type = planTypes[duration]
  const credit = (vipType === svip ? 500 : 300) + (duration === 'year' ? 200 : 0)
  return {
    id: `${typeName(vipType)}${planDays[type]}`,
    vipType,
    type,
    originalPrice,
    discount,
    initPayPrice: first || null,
    warehouseDeductionFee: { month: 2, quarter: 10, halfYear: 10, year: 20 }[duration],
    borrowFreeDepositLimit: credit,
    userProfitDivideRatio: Math.round(originalPrice / 10),
    ruleRemark: [
      `1. 会员自开通之日起${planDays[type]}天内有效，续费后有效期顺延。`,
      `2. 有效期内免租金借阅，不限次数，并享${credit}元免押金信用额度。`,
      '3. 逾期归还、图书损坏或遗失的，按借阅规则另行收费。',
      '4. 会员权益仅限本人使用，开通后不支持退款。',
    ].join('\r\n'),
  }
}

const plans = [
  plan(vip, 'month', 29, null, 9.9),
  plan(vip, 'quarter', 87, 0.8),
  plan(vip, 'halfYear', 168, 0.7),
  plan(vip, 'year', 298, 0.6),
  plan(svip, 'month', 45, null),
  plan(svip, 'quarter', 135, 0.8),
  plan(svip, 'halfYear', 258, 0.7),
  plan(svip, 'year', 498, 0.6),
]

export type VipInfo = (typeof plans)[number]

export const planOf = (id: string) => plans.find((known) => known.id === id)

/** The first-purchase price is only for those who have never been members. */
export const offerTo = (user: User | undefined, info: VipInfo) => ({
  ...info,
  initPayPrice: !user || neverHadVip(user) ? info.initPayPrice : null,
})

export const priceOf = ({ originalPrice, discount, initPayPrice }: VipInfo, deduction = 0) =>
  less(initPayPrice ?? mul(originalPrice, discount ?? 1), deduction)

/** For a VIP: the SVIP plans, each at the difference in price for the days that are left. */
export function upgradesFor(user: User) {
  if (!isMember(user) || planOf(user.vipInfoId)?.vipType !== vip) return []
  const days = Math.ceil((timeOf(user.vipEndTime) - Date.now()) / 86_400_000)
  return plans
    .filter(({ vipType }) => vipType === svip)
    .map((info) => {
      const lower = plans.find(({ vipType, type }) => vipType === vip && type === info.type)!
      const difference = priceOf(offerTo(user, info)) - priceOf(offerTo(user, lower))
      return { ...info, upgradeFee: Math.ceil((difference * days) / planDays[info.type]!) }
    })
}

get('/client/vipInfo/query', ({ visitor, fields }) =>
  plans.filter(({ vipType }) => vipType === Number(fields.vipType)).map((info) => offerTo(visitor, info)),
)

get('/client/vipInfo/detail', ({ fields }) => planOf(fields.id) ?? refuse('会员方案不存在'))

get('/client/vipInfo/upgradeQuery', ({ user }) => upgradesFor(user))

get('/client/bookWarehouse/queryBookWarehouseByVipDiscount', ({ db, fields }) =>
  db.vipDiscounts.find(({ vipDiscountCode }) => vipDiscountCode === fields.vipDiscount),
)
