import { borrowableCopies, titleRent, type Title } from '@/foundation/records/bookCategory'
import { freeOfGrade, gradePrice, gradesByPrice, type Fineness } from '@/foundation/records/fineness'
import type { ImageValue } from '@/foundation/format/images'
import type { Amount } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'
import type { FinenessDiscount } from '@/foundation/store'

/** What a row was put aside for: to borrow a title or copy, to buy a new book, a used copy or a product of the points mall. */
export const rowTypes = { loan: 1, newBook: 2, usedCopy: 3, product: 4 } as const
export type BasketRowType = (typeof rowTypes)[keyof typeof rowTypes]

/** Yes or no. */
type BasketStatus = '1' | '2'

/** What the basket keeps of a product; the server sends it in the row or in its `extendFields`. */
export interface BasketProduct {
  productId?: string | null
  productName?: string | null
  subtitle?: string | null
  /** Ids, or records with an `id`; the first is the cover. */
  productImages?: ImageValue | readonly { id?: string | number }[]
  cashPrice?: Amount
  pointsRequired?: Amount
  /** 1 can also be paid with points */
  isPointsExchange?: Amount
  totalStock?: Amount
  /** The server has called it by all these names. */
  soldQuantity?: Amount
  saleNum?: Amount
  salesNum?: Amount
  soldNum?: Amount
  salesVolume?: Amount
  /** How it comes to the buyer: codes or words, one or several. */
  collectType?: string | number | readonly (string | number)[] | null
  pickupWarehouseCodes?: string | readonly string[] | null
}

/** A row of the server's basket. Its title's fields come with it. */
export interface BookBasketCategory extends Omit<Title, 'id'>, BasketProduct {
  /** Of the row: by it the row is chosen and deleted. */
  id: string
  type: BasketRowType | `${BasketRowType}`
  /** The chosen copy; empty when only the title was put aside. */
  bookItemId?: string
  warehouseCode?: string
  /** The chosen condition; empty when none was. */
  secondHandFineness?: Fineness | `${Fineness}` | ''
  /** Copies lent free and for rent. */
  freeBookCount?: number | null
  notFreeBookCount?: number | null
  /** How many of a product; kept on the phone. */
  time?: number | null
  extendFields?: BasketProduct | null

  /** Can be borrowed, bought, and thus chosen; found out after each load. */
  borrowStatus?: BasketStatus
  secondStatus?: BasketStatus
  status?: BasketStatus
}

/** What the basket holds of one pavilion. */
export interface BasketWarehouseGroup {
  warehouse?: string | null
  /** "NULL_WAREHOUSE" for rows without a pavilion. */
  warehouseCode?: string | null
  bookBasketCategoryList?: BookBasketCategory[] | null
}

/** A new book in the basket. */
export interface NewBookRow {
  id: string
  categoryId: string
  categoryName?: string | null
  author?: string | null
  smallImgId?: string | null
  frontImgId?: string | null
  /** How many. */
  time: number
  newBookStatus?: number | string | null
  fixedPrice?: number | null
  /** Of a campaign; else `defaultDiscount` counts. */
  activityDiscount?: Amount
  defaultDiscount?: number | null
}

export const isToBorrow = ({ type }: { type?: Code }) => Number(type) === rowTypes.loan
export const isNewBook = ({ type }: { type?: Code }) => Number(type) === rowTypes.newBook
export const isUsedCopy = ({ type }: { type?: Code }) => Number(type) === rowTypes.usedCopy
export const isProduct = ({ type }: { type?: Code }) => Number(type) === rowTypes.product

export const newBookStatus = { notOffered: 2, offered: 3 } as const

export const isNewBookOffered = (row: NewBookRow) => Number(row.newBookStatus) === newBookStatus.offered
export const hasPavilion = (warehouseCode?: string | null) =>
  !!warehouseCode && warehouseCode !== 'NULL_WAREHOUSE'

const statusOf = (can: boolean): BasketStatus => (can ? '1' : '2')

type Checked = Pick<BookBasketCategory, 'borrowStatus' | 'secondStatus' | 'status'>
export const canBorrow = ({ borrowStatus }: Checked) => borrowStatus === '1'
export const canBuy = ({ secondStatus }: Checked) => secondStatus === '1'
/** Can be borrowed or bought. */
export const isAvailable = ({ status }: Checked) => status === '1'

/** The row of a book with what can be done with it now. */
export function setBasketBookStatus(row: BookBasketCategory): BookBasketCategory {
  const grades = row.secondHandFineness ? [Number(row.secondHandFineness) as Fineness] : gradesByPrice
  const borrowable = borrowableCopies(row) > 0
  const forSale = grades.some((grade) => freeOfGrade(row, grade) > 0)
  return {
    ...row,
    borrowStatus: statusOf(borrowable),
    secondStatus: statusOf(forSale),
    status: statusOf(borrowable || forSale),
  }
}

/** The condition in which a row is bought: the chosen one, else the cheapest that there is. */
export const purchaseGrade = (
  row: Pick<BookBasketCategory, 'secondHandFineness'> & Partial<Title>,
): Fineness =>
  row.secondHandFineness
    ? (Number(row.secondHandFineness) as Fineness)
    : (gradesByPrice.find((grade) => freeOfGrade(row, grade) > 0) ?? 4)

/** What it costs to buy the row; undefined without a base price or the discount table. */
export const purchasePrice = (row: BookBasketCategory, discounts: readonly FinenessDiscount[]) =>
  gradePrice(row.secondPrice, purchaseGrade(row), discounts)

/** What one loan costs: "0" when all copies are lent free, "0 ~ 2.40" when some are. */
export function borrowPrice(row: BookBasketCategory, memberFactor: Amount): string {
  const hasFree = Number(row.freeBookCount) > 0
  if (hasFree && !(Number(row.notFreeBookCount) > 0)) return '0'
  return (hasFree ? '0 ~ ' : '') + titleRent(row, memberFactor)
}
