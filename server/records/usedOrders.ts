import { fixed } from '@/foundation/money'
import { gradePrice } from '@/foundation/records/fineness'
import type { FinenessDiscount } from '@/foundation/store'
import { less, sum } from '../framework/amounts'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { daysFromNow, timeText } from '../framework/time'
import type { BookItem } from './copies'
import { loanItem, type LoanOrderItem } from './loans'
import { pavilionOf } from './pavilions'
import { blankPurchase, dueFor, toHome, waybill, withCommas, type Purchase } from './purchases'
import { titleNamed, titleOf } from './titles'

declare module '../framework/records' {
  interface Db {
    orderSeconds: OrderSecond[]
    orderSecondItems: OrderSecondItem[]
  }
}

/** A purchase of used copies from a pavilion; its states are `secondStatus`. */
export interface OrderSecond extends Purchase {
  /** Of a checkout that made several orders. */
  orderGroupId: string
  /** The loan whose books it buys out. */
  orderLoanId: string
  /** 3 made by scanning a copy inside the pavilion */
  warehouseItemType: 1 | 3
  /** 2 waits for the keeper's scan, 3 scanned */
  orderVerifyType: 1 | 2 | 3
  /** 1 the keeper still gathers the books, 2 they can be taken */
  transDistributionType: 1 | 2
  warehouseCode: string
  orderFee: number
  cancelItemFee: number
  evaluateId: string
}

interface OrderSecondItem extends LoanOrderItem {
  secondHandFineness: number
  secondPrice: number
}

/** What a used copy costs in its condition. */
export function usedPrice(
  db: Db,
  { categoryId, secondHandFineness }: { categoryId: string; secondHandFineness: number },
) {
  const discounts = JSON.parse(db.parameters.shbBookCategoryFinenessDisCount!) as FinenessDiscount[]
  return Number(fixed(gradePrice(titleOf(db, categoryId)!.secondPrice, secondHandFineness, discounts)))
}

/** An unpaid order that holds these copies. Its items are stored; the caller adds the order to `db.orderSeconds`. */
export function makeOrderSecond(
  db: Db,
  copies: BookItem[],
  given: Partial<OrderSecond> & { userId: string },
): OrderSecond {
  const id = given.id ?? orderNumber()
  for (const copy of copies) {
    copy.status = 2
    const { secondPrice } = titleOf(db, copy.categoryId)!
    db.orderSecondItems.push({
      ...loanItem(db, id, copy),
      secondHandFineness: copy.secondHandFineness,
      secondPrice,
    })
  }
  return {
    ...blankPurchase(),
    orderGroupId: '',
    orderLoanId: '',
    warehouseItemType: 1,
    orderVerifyType: 1,
    transDistributionType: 2,
    warehouseCode: copies[0]!.warehouseId,
    amount: copies.length,
    orderFee: sum(copies.map((copy) => usedPrice(db, copy))),
    cancelItemFee: 0,
    evaluateId: '',
    orderTime: timeText(),
    ...given,
    id,
  }
}

export const secondItems = (db: Db, { id }: OrderSecond) =>
  db.orderSecondItems.filter(({ loanOrderId }) => loanOrderId === id)

export const secondDue = (order: OrderSecond) =>
  less(dueFor(order, order.orderFee), order.couponReadTotalMoney)

/** The order as the reader's lists and its own page get it. */
export function secondRow(db: Db, order: OrderSecond) {
  const items = secondItems(db, order)
  const { warehouse, warehouseType } = pavilionOf(db, order.warehouseCode)!
  const names = items.map(({ categoryName }) => categoryName)
  return {
    ...order,
    couponIds: undefined,
    cardUses: undefined,
    orderSource: '1',
    warehouseName: warehouse,
    warehouseType,
    totalPay: secondDue(order),
    bookNames: names.join('、'),
    bookCategoryNames: withCommas(names),
    bookImgs: withCommas(items.map(({ smallImgId }) => smallImgId)),
  }
}

interface Seed extends Partial<OrderSecond> {
  status: number
  books: string[]
  /** Days since it was ordered. */
  age: number
  /** How many of the books, from the last, were not found. */
  missing?: number
}

/** 林间 has a purchase in every state. */
const seeds = (db: Db): Seed[] => [
  { status: 8, books: ['呐喊', '人间词话'], warehouseCode: '002', age: 0.1 },
  { status: 8, books: ['浮生六记'], warehouseCode: '003', age: 0.3 },
  { status: 1, books: ['茶馆', '骆驼祥子'], age: 0.003 },
  { status: 2, books: ['诗经'], warehouseCode: '005', transDistributionType: 1, age: 0.5 },
  { status: 3, books: ['楚辞'], ...toHome(db), age: 0.8 },
  { status: 4, books: ['变形记'], ...toHome(db), age: 1.1 },
  { status: 5, books: ['史记', '古文观止'], ...toHome(db), couponTransportTotalMoney: 5, age: 2 },
  { status: 11, books: ['西厢记', '牡丹亭', '儒林外史'], missing: 1, warehouseCode: '005', age: 1.4 },
  { status: 10, books: ['老残游记'], missing: 1, warehouseCode: '005', age: 1.6 },
  { status: 7, books: ['野草'], warehouseCode: '003', warehouseItemType: 3, orderVerifyType: 2, age: 2.5 },
  { status: 7, books: ['红楼梦', '三国演义', '水浒传', '西游记', '朝花夕拾'], cardTotalMoney: 10, age: 18 },
  { status: 7, books: ['小王子'], evaluateId: 'PJ2', payMethod: 1, age: 47 },
  { status: 9, books: ['瓦尔登湖'], payTime: '', remark: '选错图书。', age: 52 },
]

records('orderSeconds', (db, random) =>
  seeds(db).map(({ books, age, missing = 0, warehouseCode = '007', ...given }, place) => {
    const id = orderNumber(random)
    const { latticeId, openCityId } = db.copies.find(({ warehouseId }) => warehouseId === warehouseCode)!
    // Copies of their own, so that the seeds take nothing from the shelves.
    const copies = books.map((name, index): BookItem => {
      const like = db.copies.find(({ categoryId }) => categoryId === titleNamed(db, name).id)!
      const secondHandFineness = random.pick([1, 2, 3] as const)
      const own = {
        id: `1000${90011 + place * 70 + index * 7}`,
        secondHandFineness,
        secondHandBookType: 1,
      } as const
      return { ...like, ...own, warehouseId: warehouseCode, latticeId, openCityId }
    })
    const order = makeOrderSecond(db, copies, {
      id,
      userId: 'U1001',
      orderTime: daysFromNow(-age),
      payTime: given.status === 1 ? '' : daysFromNow(-age),
      ...(given.status === 5 && waybill(id)),
      ...given,
    })
    for (const item of secondItems(db, order).slice(books.length - missing)) item.matchStatus = 2
    return order
  }),
)

records('orderSecondItems', () => [])
