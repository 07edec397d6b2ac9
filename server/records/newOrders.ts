import { fixed, mul } from '@/foundation/money'
import { paidBy } from '@/foundation/pay/payMethods'
import { collectTypes } from '@/foundation/records/collectTypes'
import { isNewIn, newStatus, newTypes } from '@/orders/shared/newStatus'
import { chargeTypes } from '@/payment/feeCalculateDetail'
import { less, sum } from '../framework/amounts'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { daysFromNow, timeText } from '../framework/time'
import { blankPurchase, dueFor, toHome, waybill, withCommas, type Purchase } from './purchases'
import { titleNamed, type BookCategory } from './titles'

declare module '../framework/records' {
  interface Db {
    orderNews: OrderNew[]
  }
}

/** A purchase of new books or a group buy; its states are `newStatus`. */
export interface OrderNew extends Purchase {
  /** See `newTypes`. */
  orderType: 1 | 2
  groupId: string
  groupName: string
  /** The list price, and the price that is charged. */
  buyFee: number
  buyActualFee: number
  returnMoney: number
  items: { imageId: string; categoryName: string; amount: number }[]
}

export const newItem = ({ smallImgId, categoryName }: BookCategory, amount = 1) => ({
  imageId: smallImgId ?? '',
  categoryName,
  amount,
})

/** An unpaid order, by courier unless `given` says otherwise; the caller adds it to `db.orderNews`. */
export const makeOrderNew = (
  given: Partial<OrderNew> & Pick<OrderNew, 'userId' | 'items' | 'buyActualFee'>,
): OrderNew => ({
  ...blankPurchase(),
  id: orderNumber(),
  orderType: given.groupId ? newTypes.groupBuy : newTypes.newBook,
  collectType: collectTypes.courier,
  groupId: '',
  groupName: '',
  amount: given.items.reduce((count, { amount }) => count + amount, 0),
  buyFee: given.buyActualFee,
  returnMoney: 0,
  orderTime: timeText(),
  ...given,
})

export const newDue = (order: OrderNew) => dueFor(order, order.buyActualFee)

/** The order as the reader's lists and its own page get it. */
export const newRow = ({ items, ...order }: OrderNew) => ({
  ...order,
  couponIds: undefined,
  cardUses: undefined,
  categoryIds: withCommas(items.map(({ imageId }) => imageId)),
  categoryNames: items.map(({ categoryName }) => categoryName).join(','),
})

interface Seed extends Partial<OrderNew> {
  status: number
  /** Titles, or the position of a group buy. */
  books: string[] | number
  /** Days since it was ordered. */
  age: number
}

const pickUp = { collectType: collectTypes.self, transFee: 0, address: '', addressPerson: '' } as const

/** 林间 has an order of each kind in every state. */
const seeds: Seed[] = [
  { status: newStatus.unpaid, books: ['小王子', '格林童话'], age: 0.004 },
  { status: newStatus.paid, books: ['人间词话'], cardTotalMoney: 5, age: 0.4 },
  {
    status: newStatus.preparing,
    books: ['史记', '诗经', '楚辞'],
    transFeeType: chargeTypes.waived,
    age: 1.2,
  },
  {
    status: newStatus.delivering,
    books: ['呐喊', '野草', '朝花夕拾', '茶馆', '骆驼祥子', '浮生六记'],
    transFeeType: chargeTypes.waived,
    age: 2.2,
  },
  {
    status: newStatus.done,
    books: ['瓦尔登湖'],
    expressCompany: '顺丰速运',
    expressOrderId: 'SF1402883917265',
    payMethod: paidBy.wechat,
    age: 21,
  },
  { status: newStatus.cancelled, books: ['变形记'], payTime: '', age: 35 },
  { status: newStatus.unpaid, books: 1, age: 0.005 },
  { status: newStatus.forming, books: 2, amount: 2, age: 0.6 },
  { status: newStatus.paid, books: 1, age: 0.9 },
  { status: newStatus.preparing, books: 0, age: 1.3 },
  { status: newStatus.delivering, books: 2, age: 1.9 },
  { status: newStatus.toTake, books: 0, ...pickUp, age: 2.6 },
  { status: newStatus.done, books: 1, transFeeType: chargeTypes.waived, age: 2.7 },
  { status: newStatus.groupFailed, books: 2, age: 2.8 },
  { status: newStatus.cancelled, books: 0, payTime: '', age: 2.9 },
]

function goodsOf(db: Db, seed: Seed) {
  const { books, amount = 1 } = seed
  if (typeof books !== 'number') {
    const titles = books.map((name) => titleNamed(db, name))
    const buyFee = sum(titles.map(({ fixedPrice }) => fixedPrice))
    // The lists show the list price, so only orders that are past paying have a discount.
    const buyActualFee = isNewIn(seed, 'unpaid') ? buyFee : Number(fixed(mul(buyFee, 0.8)))
    return { items: titles.map((title) => newItem(title)), buyFee, buyActualFee }
  }
  const group = db.groupActivities[books]!
  const titles = db.titles.filter(({ categoryName }) => group.categoryNames.includes(`《${categoryName}》`))
  const buyActualFee = mul(group.maxGroupPrice, amount)
  return {
    groupId: group.id,
    groupName: group.groupName,
    items: titles.map((title) => newItem(title, amount)),
    amount,
    buyActualFee,
    returnMoney: isNewIn(seed, 'unpaid', 'forming', 'cancelled', 'groupFailed')
      ? 0
      : less(buyActualFee, mul(group.realGroupPrice, amount)),
  }
}

records('orderNews', (db, random) =>
  seeds.map((seed) => {
    const { books: _books, age, ...given } = seed
    const id = orderNumber(random)
    return makeOrderNew({
      id,
      userId: 'U1001',
      ...toHome(db),
      ...goodsOf(db, seed),
      orderTime: daysFromNow(-age),
      payTime: isNewIn(seed, 'unpaid') ? '' : daysFromNow(-age),
      sendTime: isNewIn(seed, 'done') ? daysFromNow(2 - age) : '',
      ...(isNewIn(seed, 'delivering', 'done') && waybill(id)),
      ...given,
    })
  }),
)
