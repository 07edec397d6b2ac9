// What an order's parcel weighs, and what the courier will ask for it.
import { formatFixed, mul, numadd, type Amount } from '@/foundation/money'
import { quantityOf, type OrderDetail, type OrderLine } from '../record/studyOrder'
import { isSingleBook, listPriceOf, quoteFreight, weightOf, withListing } from '../returnFreight'

/** `freightFixedPrice` is the list price, by which a single book without a weight is sent. */
export type ParcelLine = OrderLine & { freightFixedPrice?: Amount }

/** Kilograms, to the gram. */
export const roundedWeight = (weight: number) => Number(formatFixed(weight, 3))

export const getMinimumWeight = (lines: OrderLine[]) =>
  roundedWeight(lines.reduce((sum, line) => sum + mul(weightOf(line), quantityOf(line)), 0))

/** The weight of single books is not the seller's to set. */
export const showShippingWeight = (lines: OrderLine[]) =>
  lines.some((line) => !isSingleBook(line) && weightOf(line))

/** Completes the lines, one after another, with what the freight depends on. */
export async function loadParcelLines(lines: OrderLine[]) {
  const completed: ParcelLine[] = []
  for (const given of lines) {
    const line = (await withListing(given)) ?? given
    completed.push({ ...line, freightFixedPrice: await listPriceOf(line) })
  }
  return completed
}

/** Weighed goods and unweighed single books are quoted apart and added; nothing unless every quote can be had. */
export async function estimateFreight(
  { order, bookstore }: OrderDetail,
  lines: ParcelLine[],
  weight: number,
) {
  const route = {
    startProvinceCode: bookstore.provinceCode,
    endProvinceCode: String(order.addressCodes ?? '').split(',')[0],
    regionId: bookstore.regionId ?? '',
  }
  const unweighed = lines.filter((line) => !weightOf(line))
  if (!route.startProvinceCode || !route.endProvinceCode || !lines.length) return
  if (!unweighed.every((line) => isSingleBook(line) && line.freightFixedPrice)) return

  const listPrice = Number(
    numadd(0, 0, ...unweighed.map((line) => mul(line.freightFixedPrice, quantityOf(line)))),
  )
  const quotes = await Promise.all([
    weight ? quoteFreight(route, { numType: 3, bookNum: weight }) : '0',
    listPrice ? quoteFreight(route, { numType: 4, bookNum: listPrice }) : '0',
  ])
  return quotes.every(Boolean) ? numadd(...quotes) : undefined
}
