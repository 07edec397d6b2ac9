/*
 * Prices and places orders for new books, bought singly or as sets of a group buy. `priced` does
 * the checking and the sums for both routes, so the preview and the order follow the same rules.
 * Placing an order then settles the delivery, spends the vouchers, stores the order and starts a
 * timer that cancels it if it stays unpaid.
 */
import { fixed, mul } from '@/foundation/money'
import { isMobile } from '@/foundation/place/addressRules'
import { comesByCourier } from '@/loans/shared/loanCodes'
import { isNewIn } from '@/orders/shared/newStatus'
import { less, sum } from '../framework/amounts'
import { orderNumber } from '../framework/ids'
import { post, refuse, type Call } from '../framework/routes'
import { timeOf } from '../framework/time'
import { cancelNew } from '../orders/orderNew'
import { makeOrderNew, newItem } from '../records/newOrders'
import { pavilionOf } from '../records/pavilions'
import { deliveryOf, emptyBasket, purchaseFee, spendVouchers, toldFee } from './purchaseFees'

interface Wish {
  itemFees?: { newCategoryId: string; amount: number }[]
}

/**
 * The same figure that the new book list shows as `stock`; nothing counts it down.
 */
const stock = 20

/** With a `groupId` the books are sets of that group buy, at its highest price. */
function priced(call: Call<Wish>) {
  const { db, body, fields } = call
  if (!body.itemFees?.length) refuse('请选择图书')
  const group = fields.groupId
    ? (db.groupActivities.find(({ id }) => id === fields.groupId) ?? refuse('团购不存在'))
    : undefined
  if (group && timeOf(group.groupEndTime) < Date.now()) refuse('团购已结束')
  const rows = body.itemFees.map(({ newCategoryId, amount }) => {
    const title =
      db.titles.find(({ id, newBookId }) => [id, newBookId].includes(newCategoryId)) ?? refuse('图书不存在')
    if (!Number.isInteger(amount) || amount < 1) refuse('购买数量不正确')
    if (amount > stock) refuse(`《${title.categoryName}》库存不足`)
    // A missing or zero discount counts as 1, the full price.
    return { title, amount, price: Number(fixed(mul(title.fixedPrice, title.defaultDiscount || 1))) }
  })
  // In a group buy the first row's amount is the number of sets. Two sets at 50 cost 100, whatever
  // the single books cost.
  const sets = rows[0]!.amount
  const books = sum(
    group ? [mul(group.maxGroupPrice, sets)] : rows.map(({ price, amount }) => mul(price, amount)),
  )
  // Without a group the books go by courier; a group buy may also be collected.
  const byCourier = !group || comesByCourier(fields)
  const freeBook = Math.min(...rows.map(({ price }) => price))
  const fee = purchaseFee(call, {
    books,
    byCourier,
    freeTransRate: 'nbNewOrderFreeTransRate',
    coupons: 'newBook',
    freeBook,
  })
  return { group, rows, sets, books, byCourier, fee }
}

post<Wish>('/client/orderNew/addFeeCalculate', (call) => {
  const { books, fee } = priced(call)
  return { ...toldFee(fee), realPrice: books, transFeeReduceRuleType: fee.transFeeReduceRuleType }
})

post<Wish>('/client/orderNew/add', (call) => {
  const {
    db,
    server,
    fields,
    user: { userId },
  } = call
  const { group, rows, sets, books, byCourier, fee } = priced(call)
  const delivery = deliveryOf(call, byCourier)
  if (!byCourier && !isMobile(fields.mobile)) refuse('请填写11位正确的手机号')
  const pavilion = byCourier ? undefined : (pavilionOf(db, fields.warehouseCode) ?? refuse('书阁不存在'))
  // Drawn before the order is made, because `spendVouchers` needs it too. The checks above come
  // first, so a refusal there spends no voucher.
  const id = orderNumber()
  const order = makeOrderNew({
    id,
    userId,
    items: rows.map(({ title, amount }) => newItem(title, amount)),
    buyActualFee: less(books, fee.couponDeduction),
    ...(group && { groupId: group.id, groupName: group.groupName, amount: sets }),
    ...delivery,
    ...(pavilion && { address: pavilion.addressFullName }),
    ...spendVouchers(call, fee, id, 'newBook'),
  })
  db.orderNews.push(order)
  // A group buy leaves the basket as it is.
  if (!group)
    emptyBasket(
      db,
      userId,
      'newBook',
      rows.map(({ title }) => title.id),
    )
  // The order may have been paid or cancelled by then, so its state is read when the timer fires.
  server.timers.after(Number(db.parameters.nbCancelOrderTime) * 60, () => {
    if (isNewIn(order, 'unpaid')) cancelNew(db, order)
  })
  return { orderId: id }
})
