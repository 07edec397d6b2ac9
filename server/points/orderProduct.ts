/*
 * Takes a mall order from checkout to its end. `quote` checks the goods and prices them, both for
 * a mere fee preview and for a new order, which then holds its stock while it waits for payment.
 * Paying spends the points and moves the order on; cancelling, by the buyer or by the timer,
 * returns what was taken. Handlers change the stored order object itself, so timers and payment
 * callbacks look at its state again before they act.
 */
import { paidBy } from '@/foundation/pay/payMethods'
import {
  awaitsScan,
  collectTypes,
  isOrderIn,
  isPaidInPoints,
  isPickUp,
  mallOrderTypes,
  mallStatus,
  spendPoints,
  verifyTypes,
} from '@/points/shared/mallStatus'
import { onWriteOff } from '../foundation/wechatApplet'
import { orderNumber } from '../framework/ids'
import type { Db } from '../framework/records'
import { get, ownOrder, paged, post, refuse, type Call } from '../framework/routes'
import { timeText } from '../framework/time'
import { isKeeperOf, keeperOf } from '../management/keepers'
import { payOrder } from '../payment/pay'
import {
  dispatched,
  itemOf,
  priceOf,
  productOrderRow,
  recipientOf,
  type OrderProduct,
} from '../records/productOrders'
import { stocksOf } from '../records/products'
import { newestFirst } from '../records/purchases'
import { refundToBalance } from '../wallet/ledger'
import { changePoints, pointsBalanceOf } from './pointsLedger'

interface Wish {
  items?: { productId: string; quantity: number }[]
}

/** The goods that a checkout asks for, with their price. */
function quote({ db, user, fields, body }: Call<Wish>) {
  const collectType = Number(fields.collectType)
  if (!body.items?.length) refuse('请选择商品')
  let { warehouseCode } = fields
  const items = body.items.map(({ productId, quantity }) => {
    const product = db.products.find(({ id }) => id === productId) ?? refuse('商品不存在')
    if (!Number.isInteger(quantity) || quantity < 1) refuse('购买数量最少为1')
    if (!product.collectType.split(',').includes(fields.collectType)) refuse('商品不支持该取货方式')
    // The first product's first pick-up code fills an empty `warehouseCode` and then stays for the
    // items after it, so the whole order draws on one warehouse.
    warehouseCode ||= product.pickupWarehouseCodes.split(',')[0]!
    const stocks = stocksOf(db, productId, warehouseCode)
    if (stocks.some(({ totalStock, soldQuantity }) => totalStock - soldQuantity < quantity))
      refuse('库存不足')
    return itemOf(product, quantity)
  })
  // `false` for goods that aren't sent by express; spreading it below adds no fields.
  const recipient =
    collectType === collectTypes.express &&
    (recipientOf(db, user.userId, fields.addressId) ?? refuse('请添加地址'))
  const withPoints = fields.isPointsExchange === spendPoints
  const price = priceOf(items, collectType, withPoints, pointsBalanceOf(db, user.userId))
  return { items, collectType, warehouseCode, ...recipient, ...price }
}

function feeOf({ db, user }: Call, price: ReturnType<typeof priceOf>) {
  const { totalProductAmount, freight, actualAmount, pointsDiscountAmount, actualPoints } = price
  const points = { userPoints: pointsBalanceOf(db, user.userId), canUsePoints: price.totalPoints > 0 }
  return { totalProductAmount, freight, actualAmount, pointsDiscountAmount, actualPoints, ...points }
}

/**
 * Called with 1 when an order is placed and with -1 when it is cancelled, both times for the
 * order's own warehouse. The count never falls below 0.
 */
function countSold(db: Db, { items, warehouseCode }: OrderProduct, sign: 1 | -1) {
  for (const { productId, quantity } of items)
    for (const stock of stocksOf(db, productId, warehouseCode))
      stock.soldQuantity = Math.max(0, stock.soldQuantity + sign * quantity)
}

/** Gives stock, points and balance back; WeChat pays back by itself. */
function cancel(db: Db, order: OrderProduct, cancelReason: string) {
  const { id: orderId, userId, items, payTime, paymentMethod, actualAmount, actualPoints } = order
  Object.assign(order, { orderStatus: mallStatus.cancelled, cancelReason })
  countSold(db, order, -1)
  // An order without `payTime` has taken neither points nor money, so freeing the stock is enough.
  if (!payTime) return
  changePoints(db, userId, 'refunded', actualPoints, `取消兑换：${items[0]!.productName}`)
  if (paymentMethod === paidBy.balance) refundToBalance(db, userId, actualAmount, { kind: 'mall', orderId })
}

post<Wish>('/client/orderProduct/feeCalculate', (call) => feeOf(call, quote(call)))

post<Wish>('/client/orderProduct/add', (call) => {
  const { db, user, fields, server } = call
  const order: OrderProduct = {
    ...quote(call),
    id: orderNumber(),
    userId: user.userId,
    mobile: fields.mobile || refuse('请输入联系电话'),
    orderStatus: mallStatus.unpaid,
    orderVerifyType: verifyTypes.none,
    orderTime: timeText(),
  }
  db.orderProducts.push(order)
  // Stock is held from the moment of ordering, before any payment; `cancel` frees it again.
  countSold(db, order, 1)
  db.basketRows = db.basketRows.filter(
    (row) => row.userId !== user.userId || !order.items.some(({ productId }) => productId === row.productId),
  )
  // The timer isn't stopped by a payment or a cancellation, hence the look at the state when it
  // fires. Without it a paid order would be cancelled, and stock freed twice.
  server.timers.after(Number(db.parameters.blSettlementLockDuration) * 60, () => {
    if (isOrderIn(order, 'unpaid')) cancel(db, order, '超时未支付')
  })
  return order.id
})

function unpaid(call: Call) {
  const order = ownOrder(call.db.orderProducts, call)
  return isOrderIn(order, 'unpaid') ? order : refuse('当前订单无需支付')
}

post('/client/orderProduct/recalculate', (call) => {
  const order = unpaid(call)
  const userPoints = pointsBalanceOf(call.db, order.userId)
  const withPoints = call.fields.isPointsExchange === spendPoints
  // Writes the new figures into the stored order, so a payment already begun with other points no
  // longer counts as open in `payOrder`.
  Object.assign(order, priceOf(order.items, order.collectType, withPoints, userPoints))
  return { ...feeOf(call, order), totalPoints: order.totalPoints }
})

/** With points, the cash for other goods is asked through WeChat. */
post('/client/orderProduct/payOrder', (call) => {
  const { db, server } = call
  const order = unpaid(call)
  const { id: orderId, userId, actualAmount, actualPoints } = order
  const paymentMethod = Number(call.fields.payMethod)
  // Both sides must agree: an order with 300 points needs a points method, and one with 0 points
  // needs another method.
  if (isPaidInPoints(paymentMethod) !== actualPoints > 0) refuse('支付方式与订单金额不符')
  // A function rather than a value, because the balance may change between the start of the
  // payment and the later `isOpen` check.
  const hasPoints = () => pointsBalanceOf(db, userId) >= actualPoints
  if (!hasPoints()) refuse('积分不足')
  return payOrder(call, {
    payMethod: isPaidInPoints(paymentMethod) ? paidBy.wechat : paymentMethod,
    amount: actualAmount,
    subject: '商城购物',
    about: { kind: 'mall', orderId },
    // A payment stays open while the order is unpaid, still asks for the same points, and the user
    // can still afford them.
    isOpen: () => isOrderIn(order, 'unpaid') && order.actualPoints === actualPoints && hasPoints(),
    onPaid() {
      // The points go first: if `changePoints` refuses, the order isn't yet marked as paid.
      changePoints(db, userId, 'spent', actualPoints, `兑换：${order.items[0]!.productName}`)
      // `paymentMethod` keeps the method the buyer chose, even where the cash part went through
      // WeChat.
      Object.assign(order, {
        orderStatus: mallStatus.paid,
        orderVerifyType: isPickUp(order) ? verifyTypes.awaitsScan : verifyTypes.none,
        paymentMethod,
        payTime: timeText(),
      })
      // The order may have been cancelled in the meantime, so it is dispatched only if it still
      // stands as paid.
      if (order.collectType === collectTypes.express)
        server.timers.after(20, () => isOrderIn(order, 'paid') && Object.assign(order, dispatched()))
    },
  })
})

post('/client/orderProduct/cancel', (call) => {
  const order = ownOrder(call.db.orderProducts, call)
  // Virtual goods count as delivered once paid, so that state, otherwise open to cancelling, is
  // closed to them.
  const isDelivered = isOrderIn(order, 'paid') && order.collectType === collectTypes.virtual
  if (isDelivered || !isOrderIn(order, 'unpaid', 'paid', 'sendingFailed')) refuse('当前订单不可取消')
  // The reason is checked while the arguments are worked out, so a missing one refuses before
  // `cancel` changes anything.
  cancel(call.db, order, call.fields.cancelReason || refuse('请输入取消订单原因'))
})

get('/client/orderProduct/userConfirmOrderBookArrive', (call) => {
  const order = ownOrder(call.db.orderProducts, call)
  if (!isOrderIn(order, 'sent')) refuse('当前订单不可确认收货')
  Object.assign(order, { orderStatus: mallStatus.done, arrivalTime: timeText(), finishTime: timeText() })
})

onWriteOff(mallOrderTypes.pickup, (db, keeper, orderId) => {
  const order = db.orderProducts.find(({ id }) => id === orderId) ?? refuse('订单不存在')
  // Asks about the warehouse stored in the order, not one named by the request.
  keeperOf(db, keeper, order.warehouseCode)
  if (!awaitsScan(order)) refuse('当前订单不可核销')
  Object.assign(order, {
    orderStatus: mallStatus.done,
    orderVerifyType: verifyTypes.scanned,
    finishTime: timeText(),
  })
})

/** For the buyer, and for the keeper who hands the goods over. */
const readable = ({ db, user, fields }: Call) =>
  db.orderProducts.find(
    ({ id, userId, warehouseCode }) =>
      id === fields.orderId && (userId === user.userId || isKeeperOf(user, warehouseCode)),
  ) ?? refuse('订单不存在')

get('/client/orderProduct/detail', (call) => productOrderRow(call.db, readable(call)))

get('/client/orderProduct/items', (call) => {
  const { id, items } = readable(call)
  // The row ids come from the order's id and the place counted from 1: order 88 gives `88-1` and
  // `88-2`.
  return items.map((item, index) => ({ id: `${id}-${index + 1}`, ...item }))
})

/** What the request calls the list in which an order stands. */
function finishedOf(order: OrderProduct) {
  // Done is `1` and cancelled is `2`; every other state, unpaid included, is `0`.
  if (isOrderIn(order, 'done')) return '1'
  return isOrderIn(order, 'cancelled') ? '2' : '0'
}

get('/client/orderProduct/query', ({ db, user, fields }) => {
  // An empty filter lets every order of the user through; given together, both must match.
  const orders = db.orderProducts.filter(
    (order) =>
      order.userId === user.userId &&
      (!fields.orderStatus || fields.orderStatus === String(order.orderStatus)) &&
      (!fields.finished || fields.finished === finishedOf(order)),
  )
  return paged(
    newestFirst(orders).map((order) => productOrderRow(db, order)),
    fields,
  )
})
