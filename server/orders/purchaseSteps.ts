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
  if (order.payTime && order.payMethod === 2)
    refundToBalance(db, order.userId, amount, { kind, orderId: order.id })
}

/** `orderType` is that of a card's movements: 2 new books, 3 used ones. */
export function releaseVouchers(db: Db, { id, couponIds, cardUses }: Purchase, orderType: 2 | 3) {
  for (const coupon of db.coupons) if (couponIds.includes(coupon.couponId)) coupon.status = 1
  for (const use of cardUses) addToCard(db, use, { orderId: id, orderType })
}
