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
    warehouseCode ||= product.pickupWarehouseCodes.split(',')[0]!
    const stocks = stocksOf(db, productId, warehouseCode)
    if (stocks.some(({ totalStock, soldQuantity }) => totalStock - soldQuantity < quantity))
      refuse('库存不足')
    return itemOf(product, quantity)
  })
  const recipient =
    collectType === 2 && (recipientOf(db, user.userId, fields.addressId) ?? refuse('请添加地址'))
  const price = priceOf(items, collectType, fields.isPointsExchange === '1', pointsBalanceOf(db, user.userId))
  return { items, collectType, warehouseCode, ...recipient, ...price }
}

function feeOf({ db, user }: Call, price: ReturnType<typeof priceOf>) {
  const { totalProductAmount, freight, actualAmount, pointsDiscountAmount, actualPoints } = price
  const points = { userPoints: pointsBalanceOf(db, user.userId), canUsePoints: price.totalPoints > 0 }
  return { totalProductAmount, freight, actualAmount, pointsDiscountAmount, actualPoints, ...points }
}

function countSold(db: Db, { items, warehouseCode }: OrderProduct, sign: 1 | -1) {
  for (const { productId, quantity } of items)
    for (const stock of stocksOf(db, productId, warehouseCode))
      stock.soldQuantity = Math.max(0, stock.soldQuantity + sign * quantity)
}

/** Gives stock, points and balance back; WeChat pays back by itself. */
function cancel(db: Db, order: OrderProduct, cancelReason: string) {
  const { id: orderId, userId, items, payTime, paymentMethod, actualAmount, actualPoints } = order
  Object.assign(order, { orderStatus: 4, cancelReason })
  countSold(db, order, -1)
  if (!payTime) return
  changePoints(db, userId, 'refunded', actualPoints, `取消兑换：${items[0]!.productName}`)
  if (paymentMethod === 2) refundToBalance(db, userId, actualAmount, { kind: 'mall', orderId })
}

post<Wish>('/client/orderProduct/feeCalculate', (call) => feeOf(call, quote(call)))

post<Wish>('/client/orderProduct/add', (call) => {
  const { db, user, fields, server } = call
  const order: OrderProduct = {
    ...quote(call),
    id: orderNumber(),
    userId: user.userId,
    mobile: fields.mobile || refuse('请输入联系电话'),
    orderStatus: 0,
    orderVerifyType: 1,
    orderTime: timeText(),
  }
  db.orderProducts.push(order)
  countSold(db, order, 1)
  db.basketRows = db.basketRows.filter(
    (row) => row.userId !== user.userId || !order.items.some(({ productId }) => productId === row.productId),
  )
  server.timers.after(Number(db.parameters.blSettlementLockDuration) * 60, () => {
    if (order.orderStatus === 0) cancel(db, order, '超时未支付')
  })
  return order.id
})

function unpaid(call: Call) {
  const order = ownOrder(call.db.orderProducts, call)
  return order.orderStatus === 0 ? order : refuse('当前订单无需支付')
}

post('/client/orderProduct/recalculate', (call) => {
  const order = unpaid(call)
  const userPoints = pointsBalanceOf(call.db, order.userId)
  Object.assign(
    order,
    priceOf(order.items, order.collectType, call.fields.isPointsExchange === '1', userPoints),
  )
  return { ...feeOf(call, order), totalPoints: order.totalPoints }
})

/** With points, the cash for other goods is asked through WeChat. */
post('/client/orderProduct/payOrder', (call) => {
  const { db, server } = call
  const order = unpaid(call)
  const { id: orderId, userId, actualAmount, actualPoints, collectType } = order
  const paymentMethod = Number(call.fields.payMethod)
  if ((paymentMethod === 3) !== actualPoints > 0) refuse('支付方式与订单金额不符')
  const hasPoints = () => pointsBalanceOf(db, userId) >= actualPoints
  if (!hasPoints()) refuse('积分不足')
  return payOrder(call, {
    payMethod: paymentMethod === 3 ? 1 : paymentMethod,
    amount: actualAmount,
    subject: '商城购物',
    about: { kind: 'mall', orderId },
    isOpen: () => order.orderStatus === 0 && order.actualPoints === actualPoints && hasPoints(),
    onPaid() {
      changePoints(db, userId, 'spent', actualPoints, `兑换：${order.items[0]!.productName}`)
      const orderVerifyType = collectType === 1 ? 2 : 1
      Object.assign(order, { orderStatus: 1, orderVerifyType, paymentMethod, payTime: timeText() })
      if (collectType === 2)
        server.timers.after(20, () => order.orderStatus === 1 && Object.assign(order, dispatched()))
    },
  })
})

post('/client/orderProduct/cancel', (call) => {
  const order = ownOrder(call.db.orderProducts, call)
  const { orderStatus, collectType } = order
  if (![0, 5].includes(orderStatus) && (orderStatus !== 1 || collectType === 3)) refuse('当前订单不可取消')
  cancel(call.db, order, call.fields.cancelReason || refuse('请输入取消订单原因'))
})

get('/client/orderProduct/userConfirmOrderBookArrive', (call) => {
  const order = ownOrder(call.db.orderProducts, call)
  if (order.orderStatus !== 2) refuse('当前订单不可确认收货')
  Object.assign(order, { orderStatus: 3, arrivalTime: timeText(), finishTime: timeText() })
})

onWriteOff(4, (db, keeper, orderId) => {
  const order = db.orderProducts.find(({ id }) => id === orderId) ?? refuse('订单不存在')
  keeperOf(db, keeper, order.warehouseCode)
  if (order.orderStatus !== 1 || order.orderVerifyType !== 2) refuse('当前订单不可核销')
  Object.assign(order, { orderStatus: 3, orderVerifyType: 3, finishTime: timeText() })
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
  return items.map((item, index) => ({ id: `${id}-${index + 1}`, ...item }))
})

const finishedOf = (orderStatus: number) => (orderStatus === 3 ? '1' : orderStatus === 4 ? '2' : '0')

get('/client/orderProduct/query', ({ db, user, fields }) => {
  const orders = db.orderProducts.filter(
    ({ userId, orderStatus }) =>
      userId === user.userId &&
      (!fields.orderStatus || fields.orderStatus === String(orderStatus)) &&
      (!fields.finished || fields.finished === finishedOf(orderStatus)),
  )
  return paged(
    newestFirst(orders).map((order) => productOrderRow(db, order)),
    fields,
  )
})
