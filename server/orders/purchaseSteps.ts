import { paidBy } from '@/foundation/pay/payMethods'
import { paidByCard } from '@/wallet/cards/cardFinance'
import { couponStatus } from '@/wallet/shared/coupon'
import type { Db } from '../framework/records'
import type { LocalServer } from '../index'
import type { Purchase } from '../records/purchases'
import { addToCard } from '../wallet/card'
import { refundToBalance, type About } from '../wallet/ledger'

const secondsPerStep = 10

/** What a supplier and a courier do, one step after the other, unless the order has changed in between. */
export function walk<Order extends { status: number }>(
  server: LocalServer,
  order: Order,
  steps: (() => Partial<Order>)[],
) {
  const [step, ...later] = steps
  const { status } = order
  if (!step) return
  server.timers.after(secondsPerStep, () => {
    if (order.status !== status) return
    Object.assign(order, step())
    walk(server, order, later)
  })
}

/** WeChat pays back by itself. */
export function refund(db: Db, order: Purchase, amount: number, kind: About['kind']) {
  if (order.payTime && order.payMethod === paidBy.balance)
    refundToBalance(db, order.userId, amount, { kind, orderId: order.id })
}

export function releaseVouchers(
  db: Db,
  { id, couponIds, cardUses }: Purchase,
  bought: 'newBook' | 'usedBook',
) {
  for (const coupon of db.coupons)
    if (couponIds.includes(coupon.couponId)) coupon.status = couponStatus.unused
  for (const use of cardUses) addToCard(db, use, { orderId: id, orderType: paidByCard[bought] })
}
