// The goods of a checkout, their sums, and the order that is asked for.
import { imageAddress } from '@/foundation/format/images'
import { mul, numadd, numsub, orZero, type Amount } from '@/foundation/money'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import { deliveryTypes, freightTypes, type Listing } from '@/shell/cards/studyListing'
import type { BuyerAddress } from '../common/useChosenAddress'
import { payAmountOf, type StudyOrder } from '../record/studyOrder'

export type CheckoutProduct = Sparse<{
  /** Of the listing. */
  id: string
  bookstoreId: string
  name: string
  price: Amount
  cover: string
  condition: string
  /** See `deliveryTypes`. */
  deliveryType: Code
  /** The same in words; it counts where the code is missing. */
  delivery: string
  /** See `freightTypes`. */
  freightType: Code
  fixedFreight: Amount
  quantity: Code
  roomName: string
}>

export type Mode = 'express' | 'self'

export const piecesOf = ({ quantity }: CheckoutProduct) => Number(quantity) || 1

const conditions: Record<string, string> = { 1: '全新', 2: '轻微使用', 3: '有明显使用痕迹' }

/** One piece of a listing for which no page has handed anything over. */
export const productOfListing = (listing: Listing): CheckoutProduct => ({
  id: listing.id,
  bookstoreId: listing.bookstoreId,
  name: listing.title || '闲置商品',
  cover: imageAddress(listing.productImages),
  condition: listing.conditionRemark || conditions[String(listing.conditionLevel)],
})

/** The product with what its listing says now; nothing when it isn't on sale or too few are left. */
export function checkedProduct(product: CheckoutProduct, listing: Listing): CheckoutProduct | undefined {
  const { listingStatus, stock, salePrice, deliveryType, freightType, fixedFreight } = listing
  const isOnSale = Number(listingStatus ?? 1) === 1
  if (!isOnSale || orZero(stock) < piecesOf(product)) return
  return { ...product, price: orZero(salePrice ?? product.price), deliveryType, freightType, fixedFreight }
}

const modesByType: Record<number, Mode[]> = {
  [deliveryTypes.courier]: ['express'],
  [deliveryTypes.pickup]: ['self'],
  [deliveryTypes.either]: ['express', 'self'],
}
const modeWords = { express: /快递/, self: /自提|自送/ }

const canGo = (mode: Mode, { deliveryType, delivery }: CheckoutProduct) =>
  modesByType[Number(deliveryType)]?.includes(mode) ?? modeWords[mode].test(delivery ?? '')

/** The ways by which all of the products can be had, express first. */
export const commonModes = (products: CheckoutProduct[]) =>
  (['express', 'self'] as const).filter(
    (mode) => products.length > 0 && products.every((product) => canGo(mode, product)),
  )

/** What the orders of a checkout cost by themselves; nothing when one of them doesn't say. */
export function costOf(orders: readonly StudyOrder[]) {
  const says = ({ payAmount, productAmount }: StudyOrder) => isSet(payAmount) || isSet(productAmount)
  if (!orders.length || !orders.every(says)) return undefined
  const due = numadd(0, 0, ...orders.map(payAmountOf))
  const freight = numadd(0, 0, ...orders.map(({ freightAmount }) => orZero(freightAmount)))
  return { goods: numsub(due, freight), freight }
}

/** The server's figure for the goods comes first; the freight is that of the listings until there are orders. */
export function sumsOf(products: CheckoutProduct[], mode: Mode, calculated?: Amount, freight?: Amount) {
  const sent = (freightType: number) =>
    products.filter((product) => mode === 'express' && Number(product.freightType) === freightType)
  const prices = products.map((product) => mul(orZero(product.price), piecesOf(product)))
  const productAmount = numadd(
    0,
    0,
    ...(calculated === undefined || calculated === null ? prices : [calculated]),
  )
  const freights = sent(freightTypes.fixed).map(({ fixedFreight }) => orZero(fixedFreight))
  const freightAmount = freight ?? numadd(0, 0, ...freights)
  const charged = freights.filter((amount) => amount > 0)
  const hasCollect = sent(freightTypes.onDelivery).length > 0
  const withFreight = `¥${freightAmount}${hasCollect ? '（另有到付）' : ''}`
  return {
    productAmount,
    freightLabel: charged.length > 1 ? '运费（按件计算）' : '运费',
    freightText: Number(freightAmount) > 0 ? withFreight : hasCollect ? '到付' : '包邮',
    priceText: numadd(productAmount, freightAmount),
  }
}

export type OrderPayload = ReturnType<typeof orderPayload>

/** The body of both the calculation and the creation. */
export function orderPayload(
  products: CheckoutProduct[],
  mode: Mode,
  remark: string,
  address: BuyerAddress = {},
) {
  const codes = [address.provinceCode, address.cityCode, address.regionId || address.countyCode]
  const places = [address.province, address.city, address.county, address.address || address.addressDetail]
  return {
    deliveryType: mode === 'self' ? deliveryTypes.pickup : deliveryTypes.courier,
    addressId: address.id || address.addressId || null,
    receiverName: address.name || address.receiverName || '',
    receiverMobile: address.mobile || address.receiverMobile || '',
    addressCodes: address.addressCodes || codes.filter(Boolean).join(','),
    receiverAddress: places.join(''),
    buyerRemark: remark.trim(),
    items: products.map((product) => ({ listingId: product.id, quantity: piecesOf(product) })),
  }
}
