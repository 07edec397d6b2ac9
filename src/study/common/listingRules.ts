import { imageIds } from '@/foundation/format/images'
import { fixed, type Amount } from '@/foundation/money'
import type { Listing } from '@/shell/cards/studyListing'

/** A bundle's `listingType` is 2 plus the position of its kind. */
export const bundleKinds = ['图书', '玩具', '其它'] as const

export const isBundle = ({ listingType }: Listing) => [2, 3, 4].includes(Number(listingType))

export const sellerIdOf = (listing: Listing) => String(listing.sellerUserId || listing.seller_user_id || '')

/** The ids of the seller's own photos, under whichever name an editing page gets them. */
export const listingImageIds = ({ productImages, images, imageIds: ids, productImageIds }: Listing) =>
  [productImages, images, ids, productImageIds].map(imageIds).find((list) => list.length) ?? []

/** The id of the catalogue's cover in the owner's detail of a single book. */
export const catalogueCoverOf = (listing: Listing) =>
  listing.smallImgId || listing.frontImgId || listing.bookImageId || listing.coverImageId || ''

export const positiveStock = (value: unknown) =>
  /^[1-9]\d*$/.test(String(value)) && Number(value) <= 2147483647

/** Kilograms above 0 with at most three decimals. */
export const positiveWeight = (value: unknown) =>
  /^\d+(\.\d{1,3})?$/.test(String(value ?? '').trim()) && Number(value) > 0

/** "旧书 · ¥12.5快来看看吧" */
export const listingShareTitle = (name: string | null | undefined, price: Amount) =>
  `${name || '闲置商品'} · ¥${fixed(Number(price) || 0).replace(/\.00$|0$/, '')}快来看看吧`
