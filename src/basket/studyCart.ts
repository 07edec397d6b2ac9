import { imageAddress } from '@/foundation/format/images'
import { fixed } from '@/foundation/money'
import { conditionName, deliveryTypes, isListingIn, type StudyListing } from '@/shell/cards/studyListing'

/** A row of the cart for goods of personal studies, as the server sends it. */
export interface StudyCart {
  listing?: Partial<StudyListing> | null
  bookstore?: { bookstoreName?: string | null; ownerUserId?: string | null } | null
  quantity?: number | null
  /** False when it can't be bought any more, with the reason beside it. */
  available?: boolean | null
  invalidReason?: string | null
}

/** The same for the basket and the study checkout. */
export interface StudyCartProduct {
  id: string
  bookstoreId?: string
  sellerUserId?: string
  name: string
  cover: string
  condition: string
  invalidReason: string
  delivery: string
  /** With two decimals; the original price is empty when there is none. */
  price: string
  originalPrice: string
  quantity: number
  stock: number
  deliveryType?: number
  freightType?: number
  fixedFreight: number
  /** Of its study; only for the checkout. */
  roomName?: string
  roomId?: string
}

/** What the cart holds of one personal study. */
export interface StudyRoomGroup {
  id: string
  name: string
  userId: string
  products: StudyCartProduct[]
}

const deliveries: Record<string, string> = { 1: '支持快递', 2: '仅支持自提', 3: '支持快递、自提' }

function mapPersonalStudyCartProduct({ listing, quantity, invalidReason }: StudyCart): StudyCartProduct {
  const { id = '', bookstoreId, sellerUserId, title, originalPrice } = listing ?? {}
  const { deliveryType, freightType, fixedFreight } = listing ?? {}
  return {
    id,
    bookstoreId,
    sellerUserId,
    name: title || '失效商品',
    cover: imageAddress(listing?.productImages),
    condition: conditionName(listing?.conditionLevel) || '商品情况未填写',
    invalidReason: invalidReason || '暂不可购买',
    delivery: deliveries[String(deliveryType)] ?? '',
    price: fixed(listing?.salePrice || 0),
    originalPrice: originalPrice ? fixed(originalPrice) : '',
    quantity: Number(quantity) || 1,
    stock: listing?.stock || 0,
    deliveryType,
    freightType,
    fixedFreight: fixedFreight || 0,
  }
}

/** The cart by studies, in the order of the rows, and apart from them what can't be bought any more. */
export function studyRooms(rows: unknown) {
  const rooms = new Map<string, StudyRoomGroup>()
  const invalid: StudyCartProduct[] = []
  for (const row of Array.isArray(rows) ? (rows as StudyCart[]) : []) {
    const { listing, bookstore, available } = row
    if (!listing?.id) continue
    const product = mapPersonalStudyCartProduct(row)
    const id = listing.bookstoreId
    if (available === false || !id) {
      invalid.push(product)
      continue
    }
    const name = bookstore?.bookstoreName || '个人书房'
    const userId = listing.sellerUserId || bookstore?.ownerUserId || ''
    const room = rooms.get(id) ?? { id, name, userId, products: [] }
    room.products.push(product)
    rooms.set(id, room)
  }
  return { rooms: [...rooms.values()], invalid }
}

/** All can be sent, or all can be collected. */
export function canGoTogether(products: readonly StudyCartProduct[]) {
  const all = (...kinds: number[]) =>
    products.every(({ deliveryType }) => kinds.includes(Number(deliveryType)))
  const { courier, pickup, either } = deliveryTypes
  return products.length > 0 && (all(courier, either) || all(pickup, either))
}

/** The product with what its listing says now; nothing when it is sold or too few are left. */
export function refreshedProduct(
  product: StudyCartProduct,
  listing: Partial<StudyListing>,
): StudyCartProduct | undefined {
  const { listingStatus, stock, salePrice, deliveryType, freightType, fixedFreight } = listing
  const isOnSale = listingStatus == null || isListingIn(listing, 'selling')
  const left = Number(stock) || 0
  if (!isOnSale || left < (product.quantity || 1)) return
  return {
    ...product,
    stock: left,
    price: fixed(salePrice ?? (product.price || 0)),
    deliveryType,
    freightType,
    fixedFreight: fixedFreight || 0,
  }
}

/** By which it is chosen in the basket, beside the rows of the server's basket. */
export const studyKey = ({ id }: StudyCartProduct) => `personal-study:${id}`
