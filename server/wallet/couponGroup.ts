import { groupTypes, isFreightGroup } from '@/wallet/coupons/couponGroup'
import { couponKind } from '@/wallet/shared/coupon'
import { records } from '../framework/records'
import { get, paged, post, refuse } from '../framework/routes'
import { daysFromNow } from '../framework/time'
import { pay } from '../payment/pay'
import { giveCoupon } from '../records/vouchers'

declare module '../framework/records' {
  interface Db {
    couponGroups: CouponGroup[]
  }
}

interface CouponGroup {
  id: string
  /** See `groupTypes`. */
  type: 1 | 2
  couponGroupFee: number
  limitSmall: number
  amount: number
  total: number
  userGetCount: number
  ruleRemark: string
}

const packages: [
  type: keyof typeof groupTypes,
  limitSmall: number,
  amount: number,
  fee: number,
  left?: number,
][] = [
  ['reading', 5, 4, 15.9],
  ['reading', 3, 3, 6.9],
  ['reading', 2, 10, 12.9, 9],
  ['reading', 5, 10, 36],
  ['reading', 10, 5, 39],
  ['reading', 10, 10, 75],
  ['reading', 10, 30, 210],
  ['freight', 5, 3, 9.9],
  ['freight', 8, 5, 28],
]

records('couponGroups', () =>
  packages.map(([type, limitSmall, amount, couponGroupFee, left = 600], index) => ({
    id: `QB${index + 1}`,
    type: groupTypes[type],
    couponGroupFee,
    limitSmall,
    amount,
    total: 1000,
    userGetCount: 1000 - left,
    ruleRemark: `可抵扣${type === 'freight' ? '快递运费' : '借阅费和二手书费用'}，每单限用一张\r\n购买后30天内有效\r\n券包售出后不退不换`,
  })),
)

get('/client/couponGroup/query', ({ db, fields }) =>
  paged(
    db.couponGroups.filter(({ type }) => !fields.type || type === Number(fields.type)),
    fields,
  ),
)

post('/client/couponGroup/pay', (call) => {
  const { db, user, fields } = call
  const group = db.couponGroups.find(({ id }) => id === fields.id) ?? refuse('券包不存在')
  const { amount, limitSmall, ruleRemark } = group
  const isOpen = () => group.total - group.userGetCount >= amount
  if (!isOpen()) refuse('券包已售罄')
  const kind = isFreightGroup(group)
    ? { name: '套餐运费券', usageAmountRange: couponKind.freight }
    : { name: '套餐阅读券' }
  return pay(call, {
    payMethod: fields.payMethod,
    amount: group.couponGroupFee,
    subject: '购买券包',
    about: { kind: 'couponPackage' },
    isOpen,
    onPaid() {
      group.userGetCount += amount
      for (let count = 0; count < amount; count++)
        giveCoupon(db, { ...kind, userId: user.userId, limitSmall, ruleRemark, endTime: daysFromNow(30) })
    },
  })
})
