import { mul } from '@/foundation/money'
import { chargeTypes } from '@/payment/feeCalculateDetail'
import { paidBy } from '@/foundation/pay/payMethods'
import { wholeAddress } from '@/foundation/place/addressRules'
import { cardTypes, isPhysical } from '@/wallet/cards/buying/cardSeries'
import { invoiceFault, invoiceKind, payerTypes, type InvoiceForm } from '@/wallet/cards/invoices/invoice'
import {
  byTransfer,
  canCancel,
  cardOrderStatus,
  isFreightWaived,
  isIn,
  isTransfer,
} from '@/wallet/cards/orders/cardOrderCodes'
import { sum } from '../framework/amounts'
import { no, yes } from '../framework/codes'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, ownOrder, paged, post, refuse, type Call } from '../framework/routes'
import { timeOf } from '../framework/time'
import { pay } from '../payment/pay'
import { newCard } from '../records/vouchers'
import { refundToBalance } from './ledger'

declare module '../framework/records' {
  interface Db {
    orderCards: OrderCard[]
  }
}

export interface OrderCard {
  id: string
  userId: string
  /** See `cardOrderStatus`. */
  status: number
  cardType: number
  items: ReturnType<typeof itemsOf>
  cardFee: number
  transFee: number
  /** See `chargeTypes`. */
  transFeeType: number
  /** See `paidBy`, and `byTransfer`. */
  payMethod?: number
  invoice?: InvoiceForm
  address?: string
  addressPerson?: string
  addressPhone?: string
}

interface Purchase {
  addressId?: string
  itemFees?: { cardInfoId: string; amount: number; imgId?: string }[]
  cardType: number
  /** Whether an invoice is wanted. */
  invoiceType?: number
  operateInvoice?: InvoiceForm
}

const freight = 8

function itemsOf(db: Db, { itemFees, cardType }: Purchase) {
  if (!itemFees?.length) refuse('请选择面值')
  return itemFees.map(({ cardInfoId, amount, imgId: imageId = '' }) => {
    const info = db.cardInfos.find(({ id, type }) => id === cardInfoId && type === cardType)
    if (!info || (info.endTime && timeOf(info.endTime) < Date.now())) refuse('阅读卡已下架')
    if (!Number.isInteger(amount) || amount < 1) refuse('购买数量有误')
    const { seriesName, parValue, cardFee: cardItemFee } = info
    return { imageId, seriesName, cardType, parValue, cardItemFee, amount }
  })
}

function priceOf(db: Db, purchase: Purchase) {
  const { cardType } = purchase
  const items = itemsOf(db, purchase)
  const cardFee = sum(items.map(({ cardItemFee, amount }) => mul(cardItemFee, amount)))
  const transFee = isPhysical(cardType) ? freight : 0
  const isFree = transFee && cardFee >= mul(transFee, db.parameters.rcOrderFreeTransFee)
  const transFeeType: number = isFree ? chargeTypes.waived : chargeTypes.charged
  return { cardType, items, cardFee, transFee, transFeeType }
}

export const totalOf = (price: ReturnType<typeof priceOf>) =>
  sum([price.cardFee, isFreightWaived(price) ? 0 : price.transFee])

export function checkedInvoice(form?: InvoiceForm) {
  const fault = form ? invoiceFault(form) : '请填写发票信息'
  return fault ? refuse(fault) : form
}

function deliveryOf(db: Db, userId: string, { cardType, addressId }: Purchase) {
  if (!isPhysical(cardType)) return {}
  const place = db.addresses.find((own) => own.id === addressId && own.userId === userId)
  if (!place) refuse('请添加地址')
  return { address: wholeAddress(place), addressPerson: place.name, addressPhone: place.mobile }
}

records('orderCards', (db, random) => {
  const { electronic, physical } = cardTypes

  function order(cardType: number, parValue: number, amount: number, given: Partial<OrderCard>): OrderCard {
    const itemFees = [{ cardInfoId: `KX1-${cardType}-${parValue}`, amount }]
    const purchase = { cardType, itemFees, addressId: 'AD1' }
    const made = { ...priceOf(db, purchase), ...deliveryOf(db, 'U1001', purchase) }
    return { ...made, id: orderNumber(random), userId: 'U1001', status: cardOrderStatus.unpaid, ...given }
  }
  const invoice = {
    invoiceType: invoiceKind.electronic,
    riseType: payerTypes.company,
    invoiceRise: '济南林间文化有限公司',
    dutyParagraph: '91370100000000000X',
    enterpriseAddress: '',
    enterprisePhone: '',
    bankDeposit: '',
    bankAccount: '',
    receiptPhone: '13800000001',
    receiptEmail: 'linjian@example.com',
    invoiceContext: '商品明细',
  }
  return [
    order(electronic, 100, 1, { status: cardOrderStatus.cancelled }),
    order(electronic, 50, 1, { status: cardOrderStatus.finished, payMethod: paidBy.wechat, invoice }),
    order(physical, 100, 3, { status: cardOrderStatus.sent, payMethod: paidBy.wechat }),
    order(physical, 200, 10, { payMethod: byTransfer, invoice }),
    order(physical, 50, 1, {}),
  ]
})

function recordOf({ items, invoice, userId: _owner, ...order }: OrderCard) {
  const amount = items.reduce((count, item) => count + item.amount, 0)
  return { ...order, amount, imageId: items[0]!.imageId, invoiceType: invoice ? yes : no }
}

post<Purchase>('/client/orderCard/addFeeCalculate', ({ db, body }) => {
  const price = priceOf(db, body)
  const { cardFee: realPrice, transFee, transFeeType: transFeeReduceRuleType } = price
  return { realPrice, transFee, transFeeReduceRuleType, totalPay: totalOf(price) }
})

post<Purchase>('/client/orderCard/add', ({ db, user: { userId }, body }) => {
  const invoice = body.invoiceType === yes ? checkedInvoice(body.operateInvoice) : undefined
  const id = orderNumber()
  db.orderCards.push({
    ...priceOf(db, body),
    ...deliveryOf(db, userId, body),
    id,
    userId,
    status: cardOrderStatus.unpaid,
    invoice,
  })
  return { orderId: id }
})

/** Electronic cards are credited at once; physical ones are picked and shipped. */
function deliver(call: Call, order: OrderCard) {
  const { picking, toSend, sent, finished } = cardOrderStatus
  if (isPhysical(order.cardType)) return ship(call, order, [picking, toSend, sent, finished])
  order.status = finished
  for (const { amount, seriesName, parValue, imageId } of order.items)
    for (let count = 0; count < amount; count++)
      call.db.cards.push(newCard({ userId: order.userId, seriesName, parValue, imageId }))
}

function ship(call: Call, order: OrderCard, [status, ...later]: number[]) {
  order.status = status!
  if (later.length) call.server.timers.after(30, () => order.status === status && ship(call, order, later))
}

post('/client/orderCard/payOrder', (call) => {
  const order = ownOrder(call.db.orderCards, call)
  const payMethod = Number(call.fields.payMethod)
  const isOpen = () => isIn(order, 'unpaid')
  if (!isOpen()) refuse('当前订单无需支付')
  order.payMethod = payMethod
  // The bank books a transfer a minute later.
  if (isTransfer(order)) return void call.server.timers.after(60, () => isOpen() && deliver(call, order))
  return pay(call, {
    payMethod,
    amount: totalOf(order),
    subject: '购买阅读卡',
    about: { kind: 'readingCard', orderId: order.id },
    isOpen,
    onPaid: () => deliver(call, order),
  })
})

post('/client/orderCard/cancel', (call) => {
  const order = ownOrder(call.db.orderCards, call)
  if (!canCancel(order)) refuse('当前订单不能取消')
  // WeChat and the bank pay back by themselves.
  if (isIn(order, 'picking') && order.payMethod === paidBy.balance)
    refundToBalance(call.db, order.userId, totalOf(order), { kind: 'readingCard', orderId: order.id })
  order.status = cardOrderStatus.cancelled
})

get('/client/orderCard/query', ({ db, user, fields }) => {
  const orders = db.orderCards
    .filter(({ userId }) => userId === user.userId)
    .filter((order) =>
      fields.queryType === 'jx'
        ? !isIn(order, 'finished', 'cancelled')
        : order.status === Number(fields.status),
    )
  return paged(orders.reverse().map(recordOf), fields)
})

get('/client/orderCard/detail', (call) => recordOf(ownOrder(call.db.orderCards, call)))

get('/client/orderCard/items', (call) => ownOrder(call.db.orderCards, call).items)
