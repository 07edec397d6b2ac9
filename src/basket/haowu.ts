import { orZero, type Amount } from '@/foundation/money'
import { soldOf } from '@/points/shared/product'
import type { BasketProduct, BookBasketCategory } from './bookBasket'

type Row = BasketProduct & Pick<BookBasketCategory, 'extendFields'>

/** A product's field, wherever the server has put it. */
export const productField = <Name extends keyof BasketProduct>(row: Row, name: Name): BasketProduct[Name] =>
  row[name] ?? row.extendFields?.[name]

/** By which a product is known, in the mall and on the phone. */
export const productKey = (row: Row & Pick<BookBasketCategory, 'categoryId'>) =>
  String(productField(row, 'productId') || row.categoryId || '')

const haowuTotalStock = (row: Row) => orZero(productField(row, 'totalStock'))

/** The first figure that is there counts, even if it is empty. */
const haowuSoldQuantity = (row: Row) => soldOf(row) ?? soldOf(row.extendFields ?? {}) ?? 0

export const haowuAvailableStock = (row: Row) => Math.max(0, haowuTotalStock(row) - haowuSoldQuantity(row))

export const haowuCashPrice = (row: Row): Amount => productField(row, 'cashPrice') || 0
export const haowuPointsRequired = (row: Row) => orZero(productField(row, 'pointsRequired'))
export const haowuSupportsPoints = (row: Row) => Number(productField(row, 'isPointsExchange')) === 1

/** Words for the ways of delivery; the first that fits counts. 1 collected at a pavilion, 2 sent, 3 virtual. */
const deliveryWords = [
  ['1', /自取|自提|门店/],
  ['3', /虚拟|电子发货|数字商品|无需物流/],
  ['2', /快递|邮寄|配送/],
] as const

function deliveryCode(word: string) {
  if (/^\d+$/.test(word)) return word
  return deliveryWords.find(([, words]) => words.test(word))?.[0] ?? /\d+/.exec(word)?.[0] ?? word
}

/** The ways in which a product comes to its buyer, in a form that can be compared: "1,2". */
export function normalizeCollectTypeKey(collectType: BasketProduct['collectType']): string {
  const words = String(collectType ?? '')
    .split(/[,，]/)
    .map((word) => word.trim())
    .filter(Boolean)
  const isNumber = (code: string) => !Number.isNaN(Number(code))
  return [...new Set(words.map(deliveryCode))]
    .sort((one, other) =>
      isNumber(one) && isNumber(other) ? Number(one) - Number(other) : one.localeCompare(other),
    )
    .join(',')
}
