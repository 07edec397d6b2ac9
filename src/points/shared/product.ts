import { imageAddresses } from '@/foundation/format/images'
import { orZero, type Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Flag } from '@/foundation/request'
import { removeStorage, setStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'

type Picture =
  | string
  | number
  | Sparse<Record<'url' | 'fileUrl' | 'fullUrl' | 'fileId' | 'id' | 'imageId' | 'filePath', string | number>>

/** An array, or a text with commas of either width. */
type Listed = string | number | readonly (string | number | null)[]

const soldNames = ['soldQuantity', 'saleNum', 'salesNum', 'soldNum', 'salesVolume'] as const

type ProductFields = Sparse<
  Record<'productName' | 'name' | 'categoryName' | 'subtitle' | 'brief', string> &
    Record<'productClassificaId' | 'productType' | 'virtualGoodsId', string> &
    Record<'cashPrice' | 'pointsRequired' | 'totalStock' | (typeof soldNames)[number], Amount> & {
      productImages: string | number | readonly (Picture | null | undefined)[]
      /** 1: points may pay for it */
      isPointsExchange: Amount
      /** "1" collected at a pavilion, "2" sent, "3" virtual; one or several, also as words. */
      collectType: Listed
      pickupWarehouseCodes: Listed
    }
>

/** Something that the points mall sells. Any field but `id` may stand in `extendFields` instead. */
export type Product = ProductFields & Sparse<{ id: string; extendFields: ProductFields }>

export const productDetail = (id: string | null | undefined, flag?: Flag) =>
  getData<Product>('/client/product/detail', { id: id ?? '' }, flag)

export const productField = <Name extends keyof ProductFields>(
  product: Product,
  name: Name,
): ProductFields[Name] => (product as ProductFields)[name] ?? product.extendFields?.[name]

/** The price of one unit; `points` count only where `payType` is "points". */
export const productPrice = (product: Product) => ({
  payType: Number(productField(product, 'isPointsExchange')) === 1 ? ('points' as const) : ('cash' as const),
  points: orZero(productField(product, 'pointsRequired')),
  cash: productField(product, 'cashPrice') || 0,
})

/** Units sold, under whichever name they come; undefined when the record doesn't tell. */
export function soldOf(fields: Pick<ProductFields, (typeof soldNames)[number]>) {
  const sold = soldNames.map((name) => fields[name]).find((figure) => figure !== undefined && figure !== null)
  return sold === undefined ? undefined : orZero(sold)
}

export const listOf = (value: Listed | null | undefined) =>
  (Array.isArray(value) ? value : String(value ?? '').split(/[,，]/))
    .map((entry) => String(entry ?? '').trim())
    .filter(Boolean)

const absolute = /^https?:\/\//i

function pictureOf(picture: Picture | null | undefined) {
  if (!picture || typeof picture !== 'object') return String(picture ?? '').trim()
  const url = String(picture.url || picture.fileUrl || picture.fullUrl || '')
  const id = picture.fileId || picture.id || picture.imageId || picture.filePath
  return absolute.test(url) ? url : String(id || url)
}

/** The addresses of a product's pictures, the cover first. */
export function resolveProductImages(images: ProductFields['productImages']): string[] {
  const pictures = typeof images === 'object' ? (images ?? []) : String(images ?? '').split(',')
  return pictures
    .map(pictureOf)
    .flatMap((picture) =>
      absolute.test(picture)
        ? picture.replace(absolute, (scheme) => scheme.toLowerCase())
        : imageAddresses([picture]),
    )
}

/** The ways in which a product can come to its buyer. With `words`, as in the checkout, blank means pick-up. */
export function parseCollectType(value: ProductFields['collectType'], { words = false } = {}) {
  const entries = listOf(value)
  const has = (code: string, label: RegExp) =>
    entries.some((entry) => entry.includes(code) || (words && label.test(entry)))
  const pickup = has('1', /自取|自提|门店/) || (words && !entries.length)
  const express = has('2', /^(?!.*虚拟).*(快递|邮寄)/)
  const virtual = has('3', /虚拟|电子发货|数字商品|无需物流/)
  return { pickup, express, virtual, virtualOnly: virtual && !pickup && !express }
}

/** A product on its way to the checkout, which asks the server for what is missing. `time` is the basket's quantity. */
export type HaowuLine = Product &
  Sparse<
    Record<'productId' | 'categoryId', string> &
      Record<'time' | 'quantity' | 'amount' | 'type' | 'status', Amount>
  >

export type HaowuGroup = Sparse<{
  warehouseCode: string
  warehouseName: string
  warehouse: string
  pickupWarehouseCodes: Listed
  list: readonly HaowuLine[]
}>

declare module '@/phone/storage' {
  interface Stored {
    /** The points goods that go to their checkout, which leaves them there. */
    haowuListOutput: HaowuGroup[] | string
  }
}

/** Writes the hand-over and opens the checkout, which falls back on the product `id` if it can't read it. */
export function openCheckout(group: HaowuGroup, id: string | null | undefined) {
  // Chosen for an earlier checkout; this one begins with the default address.
  removeStorage('address')
  setStorage('haowuListOutput', [group])
  return openPage('/pagesPoints/spendPoints/submitOrder', { id })
}
