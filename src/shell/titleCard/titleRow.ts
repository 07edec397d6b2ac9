import { borrowableCopies, titleRent, type Title } from '@/foundation/records/bookCategory'
import type { ImageValue } from '@/foundation/format/images'
import { calculateRent, fixed, formatPoints, mul, orZero, type Amount } from '@/foundation/money'
import { freeOfGrade, gradesOffered } from '@/foundation/records/fineness'
import { isSet } from '@/foundation/records/sparse'
import type { FinenessDiscount } from '@/foundation/store'

/** A title as lists carry it, with what only they tell. */
export type TitleRow = Omit<Title, 'categoryName' | 'author'> & {
  categoryName?: string
  author?: string
  /** A photo of the copy. */
  qualifiedImg?: string
  /** Copies for sale in the pavilion that was asked for. */
  warehouseSaleStock?: number | null
  /** More than 1 volume makes a set. */
  bookNum?: number | null
  /** Of a campaign. */
  activityDiscount?: Amount
  /** The lowest price in personal studies. */
  studyMinSalePrice?: Amount
}

/** The picture that stands for a title; which of its two covers comes first differs between lists. */
export function titleCover(row: TitleRow, first: 'front' | 'small' = 'front'): ImageValue {
  const covers = [row.frontImgId, row.smallImgId]
  if (first === 'small') covers.reverse()
  return covers.find(Boolean) || row.qualifiedImg
}

/** Nothing is left to borrow, but copies are for sale. */
export const isSaleOnly = (row: TitleRow) => orZero(row.saleStock) > 0 && borrowableCopies(row) <= 0

export type StockLevel = 'plenty' | 'some' | 'few' | 'none' | 'never'

export const levelOf = (copies: number): StockLevel => (copies > 5 ? 'plenty' : copies > 2 ? 'some' : 'few')

/** What the shelves hold of a title. `lendingOnly` is for lists that know neither sale nor reading on the spot. */
export function stockLine(row: TitleRow, { lendingOnly = false } = {}): { level: StockLevel; text: string } {
  const shown: TitleRow = lendingOnly ? { ...row, browseStock: 0, saleStock: 0 } : row
  const [free, sale] = [borrowableCopies(shown), orZero(shown.saleStock)]
  if (isSaleOnly(shown)) return { level: levelOf(sale), text: `${sale}本可买` }
  if (free > 5 || sale > 5) return { level: 'plenty', text: '图书充足' }
  if (free > 0) {
    const unit = orZero(shown.bookNum) > 1 ? '套' : '本'
    return { level: levelOf(free), text: `${free}${unit}可借${sale > 0 ? ` · ${sale}本可买` : ''}` }
  }
  const everShared = orZero(shown.stock) || orZero(shown.frozen)
  return everShared ? { level: 'none', text: '全部借出' } : { level: 'never', text: '暂无共享' }
}

interface Price {
  price: string
  /** What it costs without the discount. */
  before?: string
}

/** The price of one loan. With `zeroCounts` a discount of 0 is one that is shown, though it changes nothing. */
export function rentPrice(row: TitleRow, memberFactor: number, { zeroCounts = false } = {}): Price {
  const discounted = zeroCounts ? isSet(row.discount) : Boolean(Number(row.discount))
  const reduced = discounted || (isSet(row.defaultDiscount) && Number(row.defaultDiscount) < 1)
  return {
    price: titleRent(row, memberFactor),
    before: reduced ? calculateRent(row.rent) : undefined,
  }
}

/** What members of an organisation save in its own pavilion: "2.5". */
export const internalRent = ({ rent, discount, defaultDiscount }: TitleRow) =>
  formatPoints(fixed(mul(rent, discount || (defaultDiscount ?? 1))))

export function newBookPrice({ fixedPrice, activityDiscount, defaultDiscount }: TitleRow): Price {
  const campaign = isSet(activityDiscount) && Number(activityDiscount) < 1
  const factor = campaign ? activityDiscount : Number(defaultDiscount) ? defaultDiscount : undefined
  if (factor === undefined) return { price: fixed(fixedPrice) }
  return { price: fixed(mul(fixedPrice, factor)), before: fixed(fixedPrice) }
}

/** The discount of the cheapest condition: of those in stock, where the list counts them. */
function lowestFactor(row: TitleRow, discounts: readonly FinenessDiscount[]) {
  const inStock = gradesOffered.flatMap((code) =>
    freeOfGrade(row, code) > 0 ? (discounts[code - 1] ?? []) : [],
  )
  const factors = (inStock.length ? inStock : discounts).map(({ disCount }) => Number(disCount) || 1)
  return factors.length ? Math.min(...factors) : 1
}

/** The lowest price of a used copy in pavilions and personal studies; nothing when there is none for sale. */
export function lowestUsedPrice(row: TitleRow, discounts: readonly FinenessDiscount[]): string | undefined {
  const inPavilions = !isSet(row.warehouseSaleStock) || Number(row.warehouseSaleStock) > 0
  const prices = [
    ...(inPavilions && isSet(row.secondPrice) ? [mul(lowestFactor(row, discounts), row.secondPrice)] : []),
    ...(isSet(row.studyMinSalePrice) ? [Number(row.studyMinSalePrice)] : []),
  ].filter((price) => Number.isFinite(price) && price >= 0)
  return prices.length ? fixed(Math.min(...prices)) : undefined
}
