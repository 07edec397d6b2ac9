import { mul } from '@/foundation/money'
import { wholeAddress } from '@/foundation/place/addressRules'
import { invoiceFault, type InvoiceForm } from '@/wallet/cards/invoices/invoice'
import { sum } from '../framework/amounts'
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

interface OrderCard {
  id: string
  userId: string
  /** 1 unpaid, 2 to be picked, 3 to be invoiced, 4 to be shipped, 5 shipped, 6 finished, 7 cancelled */
  status: number
  cardType: number
  items: ReturnType<typeof itemsOf>
  cardFee: number
  transFee: number
  /** 1 charged, 2 waived */
  transFeeType: number
  /** 1 WeChat, 2 balance, 3 bank transfer */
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
  const transFee = cardType === 2 ? freight : 0
  const transFeeType = transFee && cardFee >= mul(transFee, db.parameters.rcOrderFreeTransFee) ? 2 : 1
  return { cardType, items, cardFee, transFee, transFeeType }
}

export const totalOf = ({ cardFee, transFee, transFeeType }: ReturnType<typeof priceOf>) =>
  sum([cardFee, transFeeType === 2 ? 0 : transFee])

export function checkedInvoice(form?: InvoiceForm) {
  const fault = form ? invoiceFault(form) : '请填写发票信息'
  return fault ? refuse(fault) : form
}

function deliveryOf(db: Db, userId: string, { cardType, addressId }: Purchase) {
  if (cardType !== 2) return {}
  const place = db.addresses.find((own) => own.id === addressId && own.userId === userId)
  if (!place) refuse('请添加地址')
  return { address: wholeAddress(place), addressPerson: place.name, addressPhone: place.mobile }
}

records('orderCards', (db, random) => {
  function order(cardType: number, parValue: number, amount: number, given: Partial<OrderCard>): OrderCard {
    const itemFees = [{ cardInfoId: `KX1-${cardType}-${parValue}`, amount }]
    const purchase = { cardType, itemFees, addressId: 'AD1' }
    const made = { ...priceOf(db, purchase), ...deliveryOf(db, 'U1001', purchase) }
    return { ...made, id: orderNumber(random), userId: 'U1001', status: 1, ...given }
  }
  const invoice = {
    invoiceType: 1,
    riseType: 2,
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
    order(1, 100, 1, { status: 7 }),
    order(1, 50, 1, { status: 6, payMethod: 1, invoice }),
    order(2, 100, 3, { status: 5, payMethod: 1 }),
    order(2, 200, 10, { payMethod: 3, invoice }),
    order(2, 50, 1, {}),
  ]
})

function recordOf({ items, invoice, userId: _owner, ...order }: OrderCard) {
  const amount = items.reduce((count, item) => count + item.amount, 0)
  return { ...order, amount, imageId: items[0]!.imageId, invoiceType: invoice ? 1 : 2 }
}

post<Purchase>('/client/orderCard/addFeeCalculate', ({ db, body }) => {
  const price = priceOf(db, body)
  const { cardFee: realPrice, transFee, transFeeType: transFeeReduceRuleType } = price
  return { realPrice, transFee, transFeeReduceRuleType, totalPay: totalOf(price) }
})

post<Purchase>('/client/orderCard/add', ({ db, user: { userId }, body }) => {
  const invoice = body.invoiceType === 1 ? checkedInvoice(body.operateInvoice) : undefined
  const id = orderNumber()
  db.orderCards.push({
    ...priceOf(db, body),
    ...deliveryOf(db, userId, body),
    id,
    userId,
    status: 1,
    invoice,
  })
  return { orderId: id }
})

/** Electronic cards are credited at once; physical ones are picked and shipped. */
function deliver(call: Call, order: OrderCard) {
  if (order.cardType === 2) return ship(call, order, [2, 4, 5, 6])
  order.status = 6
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
  const isOpen = () => order.status === 1
  if (!isOpen()) refuse('当前订单无需支付')
  order.payMethod = payMethod
  // The bank books a transfer a minute later.
  if (payMethod === 3) return void call.server.timers.after(60, () => isOpen() && deliver(call, order))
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
  if (order.status > 2) refuse('当前订单不能取消')
  // WeChat and the bank pay back by themselves.
  if (order.status === 2 && order.payMethod === 2)
    refundToBalance(call.db, order.userId, totalOf(order), { kind: 'readingCard', orderId: order.id })
  order.status = 7
})

get('/client/orderCard/query', ({ db, user, fields }) => {
  const orders = db.orderCards
    .filter(({ userId }) => userId === user.userId)
    .filter(({ status }) => (fields.queryType === 'jx' ? status < 6 : status === Number(fields.status)))
  return paged(orders.reverse().map(recordOf), fields)
})

get('/client/orderCard/detail', (call) => recordOf(ownOrder(call.db.orderCards, call)))

get('/client/orderCard/items', (call) => ownOrder(call.db.orderCards, call).items)
