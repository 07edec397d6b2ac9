import { calculateRent, numadd } from '@/foundation/money'
import { orderNumber } from '../framework/ids'
import type { Random } from '../framework/random'
import { records, type Db } from '../framework/records'
import { daysFromNow, timeOf } from '../framework/time'
import type { BookItem } from './copies'
import { pavilionOf } from './pavilions'
import { titleNamed, titleOf } from './titles'

declare module '../framework/records' {
  interface Db {
    orderLoans: OrderLoan[]
    loanOrderItems: LoanOrderItem[]
  }
}

export interface OrderLoan {
  id: string
  userId: string
  orderGroupId: string
  /** 1 to 30; 1 unpaid, 20 to be taken, 4 on loan, 7 returned, 10 to be compensated, 11 cancelled, 13 done, 17 to be paid up */
  status: number
  /** 1 on the way to the reader or there, 2 on the way back */
  orderType: 1 | 2
  /** 1 taken at the pavilion, 2 by courier */
  collectType: 1 | 2
  /** 3 made by scanning a copy inside the pavilion */
  warehouseItemType: 1 | 2 | 3
  amount: number
  /** 2 a member's loan, 3 an internal one */
  vipType: 1 | 2 | 3
  payMethod: 1 | 2
  /** 2 waits for the keeper's scan, 3 scanned */
  orderVerifyType: 1 | 2 | 3
  warehouseCode: string
  combinedWarehouseCode: string
  returnWarehouseCode: string
  orderTime: string
  payTime: string
  startTime: string
  deadline: string
  finishTime: string
  returnStart: string
  /** Days booked, and days added by renewals. */
  time: number
  renewalsTime: number
  loanActualFee: number
  calculatorLoanActualFee: number
  renewalsFee: number
  overdueFee: number
  returnOverdueFee: number
  returnOverdueDay: number
  transFee: number
  depositFee: number
  compensateFee: number
  /** 0 deposit paid, 1 to 4 waived */
  freeDepositType: 0 | 1 | 2 | 3 | 4
  shareBeanFee: number
  evaluateId: string
  remark: string
}

export interface LoanOrderItem {
  id: string
  loanOrderId: string
  bookItemId: string
  categoryId: string
  categoryName: string
  author: string
  smallImgId: string
  frontImgId: string
  bookLatticeId: string
  smartLockId: string
  classification1: string
  loadFee: number
  rent: number
  discount: number | null
  defaultDiscount: number
  /** 2 warning, 3 to be compensated */
  checkResult: 0 | 1 | 2 | 3
  checkUnqualifiedReason: string
  compensateFee: number
  matchStatus: 0 | 1
  status: number
}

/** The copy as a row of a loan order, with its fee for a loan. */
export function loanItem(db: Db, loanOrderId: string, copy: BookItem): LoanOrderItem {
  const title = titleOf(db, copy.categoryId)!
  const { categoryName, author, smallImgId, frontImgId, classification1, rent, discount, defaultDiscount } =
    title
  const memberFactor = db.parameters.brOrderMonthDayRentDiscount
  return {
    id: `${loanOrderId}-${copy.id}`,
    loanOrderId,
    bookItemId: copy.id,
    categoryId: title.id,
    categoryName,
    author,
    smallImgId,
    frontImgId,
    bookLatticeId: copy.latticeId,
    smartLockId: db.lattices.find(({ latticeCode }) => latticeCode === copy.latticeId)?.smartLockId ?? '',
    classification1,
    loadFee:
      copy.shareBookFreeType === 2
        ? 0
        : Number(calculateRent(rent, discount || defaultDiscount, memberFactor)),
    rent,
    discount,
    defaultDiscount,
    checkResult: 0,
    checkUnqualifiedReason: '',
    compensateFee: 0,
    matchStatus: 1,
    status: 1,
  }
}

/** States in which the copies of an order are not on the shelf. */
export const holdsCopies = ({ status }: OrderLoan) => ![11, 13].includes(status)

interface Seed extends Partial<OrderLoan> {
  userId: string
  status: number
  books: string[]
  warehouseCode: string
  /** Days since the order was made. */
  age: number
}

/** 林间 has an order in most of the states that a reader meets; others have fallen behind. */
const seeds: Seed[] = [
  { userId: 'U1001', status: 4, books: ['红楼梦', '浮生六记'], warehouseCode: '001', age: 3.8 },
  { userId: 'U1001', status: 20, books: ['瓦尔登湖'], warehouseCode: '003', age: 0.2 },
  { userId: 'U1001', status: 1, books: ['小王子', '格林童话'], warehouseCode: '004', age: 0.002 },
  { userId: 'U1001', status: 7, books: ['人间词话'], warehouseCode: '002', age: 31, orderType: 2 },
  { userId: 'U1001', status: 13, books: ['呐喊', '茶馆'], warehouseCode: '001', age: 96, orderType: 2 },
  {
    userId: 'U1001',
    status: 13,
    books: ['月亮与六便士'],
    warehouseCode: '005',
    age: 160,
    orderType: 2,
    evaluateId: 'PJ1',
  },
  {
    userId: 'U1001',
    status: 11,
    books: ['史记'],
    warehouseCode: '006',
    age: 44,
    remark: '临时有事，下次再借',
  },
  {
    userId: 'U1003',
    status: 10,
    books: ['三国演义'],
    warehouseCode: '001',
    age: 42,
    orderType: 2,
    compensateFee: 12,
  },
  { userId: 'U1004', status: 4, books: ['诗经', '楚辞'], warehouseCode: '002', age: 33 },
  {
    userId: 'U1005',
    status: 17,
    books: ['安徒生童话'],
    warehouseCode: '004',
    age: 51,
    orderType: 2,
    returnOverdueFee: 3.6,
    returnOverdueDay: 6,
  },
  {
    userId: 'U1006',
    status: 4,
    books: ['陶庵梦忆'],
    warehouseCode: '003',
    age: 9,
    warehouseItemType: 3,
    orderVerifyType: 3,
  },
  { userId: 'U1007', status: 20, books: ['资治通鉴'], warehouseCode: '006', age: 0.6 },
]

records('orderLoans', (db, random) => seeds.map((seed) => seedOrder(db, random, seed)))

records('loanOrderItems', () => [])

function seedOrder(db: Db, random: Random, { books, age, ...given }: Seed): OrderLoan {
  const id = orderNumber(random)
  const { warehouseCode } = given
  const rows = books.map((name) => {
    const { id: categoryId } = titleNamed(db, name)
    const lendable = db.copies.filter(
      (copy) =>
        copy.categoryId === categoryId &&
        copy.status === 1 &&
        copy.secondHandFineness !== 4 &&
        copy.shareBookFreeType !== 3,
    )
    const copy = lendable.find(({ warehouseId }) => warehouseId === warehouseCode) ?? lendable[0]!
    const pavilion = pavilionOf(db, warehouseCode)!
    const lattices = db.lattices.filter((lattice) => lattice.warehouseCode === warehouseCode)
    Object.assign(copy, { warehouseId: warehouseCode, openCityId: pavilion.openCityId })
    if (!copy.latticeId.startsWith(`${warehouseCode}-`)) copy.latticeId = random.pick(lattices).latticeCode
    return { copy, item: loanItem(db, id, copy) }
  })
  const fee = Number(numadd(0, 0, ...rows.map(({ item }) => item.loadFee)))
  const paid = given.status !== 1 && given.status !== 11
  const taken = ![1, 11, 20].includes(given.status)
  const back = given.orderType === 2
  const order: OrderLoan = {
    id,
    orderGroupId: '',
    orderType: 1,
    collectType: 1,
    warehouseItemType: 1,
    amount: books.length,
    vipType: 1,
    payMethod: 2,
    orderVerifyType: 1,
    combinedWarehouseCode: warehouseCode,
    returnWarehouseCode: back ? warehouseCode : '',
    orderTime: daysFromNow(-age),
    payTime: paid ? daysFromNow(-age + 0.001) : '',
    startTime: taken ? daysFromNow(-age + 0.05) : '',
    deadline: taken ? daysFromNow(-age + 30.05) : '',
    finishTime: taken ? daysFromNow(-age + 0.05) : '',
    returnStart: back ? daysFromNow(-age + 28) : '',
    time: 30,
    renewalsTime: 0,
    loanActualFee: fee,
    calculatorLoanActualFee: fee,
    renewalsFee: 0,
    overdueFee: 0,
    returnOverdueFee: 0,
    returnOverdueDay: 0,
    transFee: 0,
    depositFee: 0,
    compensateFee: 0,
    freeDepositType: 1,
    shareBeanFee: 0,
    evaluateId: '',
    remark: '',
    ...given,
  }
  if (holdsCopies(order)) for (const { copy } of rows) copy.status = 2
  db.loanOrderItems.push(...rows.map(({ item }) => item))
  return order
}

/** The order as the lists show it: with its covers, names and the days left. */
export function loanRow(db: Db, order: OrderLoan) {
  const books = db.loanOrderItems.filter(({ loanOrderId }) => loanOrderId === order.id)
  return {
    ...order,
    bookImgs: books.map(({ smallImgId }) => `${smallImgId},`).join(''),
    bookCategoryNames: books.map(({ categoryName }) => `${categoryName},`).join(''),
    categoryNames: books.map(({ categoryName }) => categoryName).join(','),
    warehouse: pavilionOf(db, order.warehouseCode)?.warehouse ?? '',
    calculateOverdueDay: order.deadline ? Math.floor((timeOf(order.deadline) - Date.now()) / 86_400_000) : 0,
  }
}
