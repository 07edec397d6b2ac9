import { fixed, formatFixed, mul, type Amount } from '@/foundation/money'
import type { Title } from '@/foundation/records/bookCategory'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import { getData, success } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import type { Listing } from '@/shell/cards/studyListing'
import type { PersonalBookstore } from '../shared/personalBookstore'

const outboundFees = [
  'actualTransFee',
  'expressPushFreight',
  'freightAdvanceAmount',
  'freightAmount',
] as const

type FreightItem = Sparse<{
  listingId: string
  productWeight: Amount
  bookCategoryId: string
  categoryId: string
  listingType: Code
}>

export type ReturnFreightInputs = Sparse<{
  order: Sparse<Record<(typeof outboundFees)[number], Amount> & { addressCodes: string }>
  bookstore: PersonalBookstore
  item: FreightItem
  quantity: Code
  pickupAddress: { provinceCode?: Code }
}>

export interface FreightEstimate {
  amount: string
  source: 'outbound' | 'calculated'
}

/** What a parcel is priced by: `numType` 3 its weight in kilograms, 4 its list price. */
interface Parcel {
  numType: 3 | 4
  bookNum: number
}

const isPositive = (value: Amount) => Number.isFinite(Number(value)) && Number(value) > 0

async function read<T>(path: string, fields: object) {
  const reply = await getData<T>(path, fields, 'wutip')
  return success(reply) ? reply.data : undefined
}

/** The item with the weight, kind and title of its listing; nothing when that can't be read. */
export async function withListing<T extends FreightItem>(item: T): Promise<T | undefined> {
  const { listingId } = item
  if (!listingId) return item
  const listing = await read<Listing>('/client/personalBookstore/listing/detail', {
    listingId,
    status: false,
  })
  if (!listing) return
  return {
    ...item,
    productWeight: [listing.productWeight, item.productWeight].find(isSet),
    bookCategoryId: listing.bookCategoryId || item.bookCategoryId,
    listingType: [item.listingType, listing.listingType].find(isSet),
  }
}

export const weightOf = ({ productWeight }: FreightItem) =>
  isPositive(productWeight) ? Number(productWeight) : 0
export const isSingleBook = ({ listingType }: FreightItem) => Number(listingType || 1) === 1

/** The list price by which a single book without a weight is sent; nothing for other goods. */
export async function listPriceOf(item: FreightItem) {
  const categoryId = item.bookCategoryId || item.categoryId
  if (weightOf(item) || !isSingleBook(item) || !categoryId) return
  const title = await read<Title>('/client/bookCategoryQuery/bookCategoryDetail', { categoryId })
  return isPositive(title?.fixedPrice) ? title?.fixedPrice : undefined
}

async function parcelOf(item: FreightItem, quantity: number): Promise<Parcel | undefined> {
  if (weightOf(item)) return { numType: 3, bookNum: mul(item.productWeight, quantity) }
  const listPrice = await listPriceOf(item)
  return listPrice ? { numType: 4, bookNum: mul(listPrice, quantity) } : undefined
}

/** The courier's price with two decimals; nothing when it can't be had. */
export async function quoteFreight(
  route: Record<'startProvinceCode' | 'endProvinceCode' | 'regionId', Code>,
  { numType, bookNum }: Parcel,
) {
  const fields = { ...route, type: 'order', numType, bookNum: Number(formatFixed(bookNum, 3)) }
  const quote = await read<{ realTransFee?: Amount; transFee?: Amount }>(
    '/client/transFee/queryByAddress',
    fields,
  )
  const fee = String(quote?.realTransFee ?? quote?.transFee ?? '').trim()
  return fee && Number.isFinite(Number(fee)) && Number(fee) >= 0 ? fixed(fee) : undefined
}

/** The freight from the buyer back to the study: what the way out cost, or else a quote. */
export async function estimateReturnFreight(
  inputs: ReturnFreightInputs,
): Promise<FreightEstimate | undefined> {
  const { order, bookstore, pickupAddress } = inputs
  const outbound = outboundFees.map((name) => order?.[name]).find(isPositive)
  if (outbound) return { amount: fixed(outbound), source: 'outbound' }

  const startProvinceCode = pickupAddress
    ? pickupAddress.provinceCode
    : String(order?.addressCodes ?? '').split(',')[0]
  const endProvinceCode = bookstore?.provinceCode
  const quantity = Number(inputs.quantity ?? 1)
  if (!isSet(startProvinceCode) || !isSet(endProvinceCode) || !Number.isInteger(quantity) || quantity < 1)
    return

  const item = await withListing(inputs.item ?? {})
  const parcel = item && (await parcelOf(item, quantity))
  const route = { startProvinceCode, endProvinceCode, regionId: bookstore?.regionId ?? '' }
  const amount = parcel && (await quoteFreight(route, parcel))
  return amount ? { amount, source: 'calculated' } : undefined
}
