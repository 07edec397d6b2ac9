/*
 * Prices used copies, turns them into purchase orders and fills the records with one reader's
 * sample purchases. An order and its item rows live in two lists joined by the order's id:
 * makeOrderSecond marks the copies as held and stores the rows, but hands the order back for its
 * caller to store. The seed goes through the same function, so sample orders get their fees and
 * rows just as others do. For display, secondRow joins an order with its rows, its pavilion and
 * the amount still due.
 */
import { fixed } from '@/foundation/money'
import { paidBy } from '@/foundation/pay/payMethods'
import { gradePrice } from '@/foundation/records/fineness'
import type { FinenessDiscount } from '@/foundation/store'
import { orderedBy, pickUp, verifyTypes } from '@/loans/shared/loanCodes'
import { searchResults } from '@/loans/shared/loanOrderItem'
import { isSecondIn, secondStatus } from '@/orders/shared/secondStatus'
import { less, sum } from '../framework/amounts'
import { yes } from '../framework/codes'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { daysFromNow, timeText } from '../framework/time'
import { copyStatus, type BookItem } from './copies'
import { loanItem, type LoanOrderItem } from './loans'
import { pavilionOf } from './pavilions'
import { blankPurchase, dueFor, toHome, waybill, withCommas, type Purchase } from './purchases'
import { titleNamed, titleOf } from './titles'

/**
 * Declaration merging adds these two lists to the shared Db type. It gives them a type only; their
 * contents come from the `records` calls further down.
 */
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
  /** See `orderedBy`. */
  warehouseItemType: 1 | 3
  /** See `verifyTypes`. */
  orderVerifyType: 1 | 2 | 3
  /** See `pickUp`. */
  transDistributionType: 1 | 2
  warehouseCode: string
  /**
   * Sum of usedPrice over the copies at the time of ordering, and the amount from which secondDue
   * starts.
   */
  orderFee: number
  cancelItemFee: number
  evaluateId: string
}

interface OrderSecondItem extends LoanOrderItem {
  secondHandFineness: number
  /**
   * The title's own price for a used copy, before the condition is reckoned in; the items' prices
   * therefore need not add up to the order's `orderFee`.
   */
  secondPrice: number
}

/** What a used copy costs in its condition. */
export function usedPrice(
  db: Db,
  { categoryId, secondHandFineness }: { categoryId: string; secondHandFineness: number },
) {
  // The discounts are kept as JSON text among the parameters and parsed on every call, so a
  // changed parameter counts from the next price on. Without the parameter JSON.parse throws.
  const discounts = JSON.parse(db.parameters.shbBookCategoryFinenessDisCount!) as FinenessDiscount[]
  return Number(fixed(gradePrice(titleOf(db, categoryId)!.secondPrice, secondHandFineness, discounts)))
}

/** An unpaid order that holds these copies. Its items are stored; the caller adds the order to `db.orderSeconds`. */
export function makeOrderSecond(
  db: Db,
  copies: BookItem[],
  given: Partial<OrderSecond> & { userId: string },
): OrderSecond {
  // Settled before the loop because each item row carries it. It is also written last into the
  // returned order, after `given`, so an `id` passed as undefined cannot wipe it out.
  const id = given.id ?? orderNumber()
  for (const copy of copies) {
    // This changes the caller's own copy object, not a duplicate.
    copy.status = copyStatus.held
    const { secondPrice } = titleOf(db, copy.categoryId)!
    db.orderSecondItems.push({
      ...loanItem(db, id, copy),
      secondHandFineness: copy.secondHandFineness,
      secondPrice,
    })
  }
  // Later spreads win: blank purchase, then the values worked out here, then `given`. `copies`
  // must not be empty, since the first one supplies the pavilion for the whole order, and its code
  // is read even when `given` brings another. `amount` counts copies, not money.
  return {
    ...blankPurchase(),
    orderGroupId: '',
    orderLoanId: '',
    warehouseItemType: orderedBy.choice,
    orderVerifyType: verifyTypes.none,
    transDistributionType: pickUp.ready,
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

/**
 * Keeps the order in which the rows were stored, which is the order of the copies; the seed relies
 * on this to mark the last books as missing.
 */
export const secondItems = (db: Db, { id }: OrderSecond) =>
  db.orderSecondItems.filter(({ loanOrderId }) => loanOrderId === id)

export const secondDue = (order: OrderSecond) =>
  less(dueFor(order, order.orderFee), order.couponReadTotalMoney)

/** The order as the reader's lists and its own page get it. */
export function secondRow(db: Db, order: OrderSecond) {
  // `couponIds` and `cardUses` are overwritten with undefined after the spread, so the row doesn't
  // pass on their values. The order's `warehouseCode` must belong to a known pavilion, or reading
  // its name throws.
  const items = secondItems(db, order)
  const { warehouse, warehouseType } = pavilionOf(db, order.warehouseCode)!
  const names = items.map(({ categoryName }) => categoryName)
  return {
    ...order,
    couponIds: undefined,
    cardUses: undefined,
    // From a pavilion, not from a personal study.
    orderSource: '1',
    warehouseName: warehouse,
    warehouseType,
    totalPay: secondDue(order),
    bookNames: names.join('、'),
    bookCategoryNames: withCommas(names),
    bookImgs: withCommas(items.map(({ smallImgId }) => smallImgId)),
  }
}

/**
 * `books`, `age`, `missing` and `warehouseCode` are instructions to the seed and are taken out
 * before the rest is spread into the order.
 */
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
  { status: secondStatus.toTake, books: ['呐喊', '人间词话'], warehouseCode: '002', age: 0.1 },
  { status: secondStatus.toTake, books: ['浮生六记'], warehouseCode: '003', age: 0.3 },
  { status: secondStatus.unpaid, books: ['茶馆', '骆驼祥子'], age: 0.003 },
  {
    status: secondStatus.paid,
    books: ['诗经'],
    warehouseCode: '005',
    transDistributionType: pickUp.onNotice,
    age: 0.5,
  },
  { status: secondStatus.matching, books: ['楚辞'], ...toHome(db), age: 0.8 },
  { status: secondStatus.matched, books: ['变形记'], ...toHome(db), age: 1.1 },
  {
    status: secondStatus.shipped,
    books: ['史记', '古文观止'],
    ...toHome(db),
    couponTransportTotalMoney: 5,
    age: 2,
  },
  {
    status: secondStatus.partlyFound,
    books: ['西厢记', '牡丹亭', '儒林外史'],
    missing: 1,
    warehouseCode: '005',
    age: 1.4,
  },
  { status: secondStatus.notFound, books: ['老残游记'], missing: 1, warehouseCode: '005', age: 1.6 },
  {
    status: secondStatus.done,
    books: ['野草'],
    warehouseCode: '003',
    warehouseItemType: orderedBy.scan,
    orderVerifyType: verifyTypes.awaitsScan,
    age: 2.5,
  },
  {
    status: secondStatus.done,
    books: ['红楼梦', '三国演义', '水浒传', '西游记', '朝花夕拾'],
    cardTotalMoney: 10,
    age: 18,
  },
  { status: secondStatus.done, books: ['小王子'], evaluateId: 'PJ2', payMethod: paidBy.wechat, age: 47 },
  { status: secondStatus.cancelled, books: ['瓦尔登湖'], payTime: '', remark: '选错图书。', age: 52 },
]

records('orderSeconds', (db, random) =>
  seeds(db).map(({ books, age, missing = 0, warehouseCode = '007', ...given }, place) => {
    // Drawn here rather than in makeOrderSecond, because the waybill of a shipped order is made
    // from the same number.
    const id = orderNumber(random)
    // Any copy standing in the pavilion lends its lattice and city, so each pavilion named in a
    // seed needs at least one copy in `db.copies`. A seed that names none uses 007.
    const { latticeId, openCityId } = db.copies.find(({ warehouseId }) => warehouseId === warehouseCode)!
    // Copies of their own, so that the seeds take nothing from the shelves.
    const copies = books.map((name, index): BookItem => {
      // A copy of the same title serves as the pattern; id, condition and place are replaced
      // below.
      const like = db.copies.find(({ categoryId }) => categoryId === titleNamed(db, name).id)!
      const secondHandFineness = random.pick([1, 2, 3] as const)
      // Steps of 70 per order and 7 per book keep the ids apart as long as an order has at most
      // ten books. The second book of the third order gets 90011 + 140 + 7 = 90158, hence
      // "100090158".
      const own = {
        id: `1000${90011 + place * 70 + index * 7}`,
        secondHandFineness,
        secondHandBookType: yes,
      } as const
      return { ...like, ...own, warehouseId: warehouseCode, latticeId, openCityId }
    })
    // `given` comes last so that a seed can overrule the defaults: the cancelled purchase sets
    // `payTime` to '' although it is not in the unpaid state. Spreading the false of an order that
    // isn't shipped adds nothing.
    const order = makeOrderSecond(db, copies, {
      id,
      userId: 'U1001',
      orderTime: daysFromNow(-age),
      payTime: isSecondIn(given, 'unpaid') ? '' : daysFromNow(-age),
      ...(isSecondIn(given, 'shipped') && waybill(id)),
      ...given,
    })
    // With three books and one missing, slice(2) leaves the last row. With none missing the start
    // equals the length and nothing is marked, whereas slice(-0) would take every row.
    for (const item of secondItems(db, order).slice(books.length - missing))
      item.matchStatus = searchResults.missing
    return order
  }),
)

// Starts empty, because the rows are pushed by makeOrderSecond while the orders are seeded. The
// list has to exist by then.
records('orderSecondItems', () => [])
