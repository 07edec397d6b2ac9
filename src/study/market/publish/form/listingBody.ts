/*
 * Builds the request bodies for new and edited listings from what the forms hold. One helper
 * supplies the shared fields, and each builder spreads them together with its own; a later key
 * overwrites an earlier one, so the order inside the returned objects decides what is sent. A
 * `stored` listing marks an edit: it adds the id and carries over the stock and coupon setting.
 */
import type { Amount } from '@/foundation/money'
import { listingTypes, type Listing } from '@/shell/cards/studyListing'
import { listingDeliveryFields, type DeliveryPreference } from '../../../common/deliveryPreference'
import { bundleKinds, positiveWeight } from '../../../common/listingRules'
import type { StudyPhoto } from '../../../common/studyPhotos'
import type { BookEntry } from '../books/bookEntry'
import { tagNames, type BundleForm } from '../bundle/bundleForm'

/** What the seller says of any item, new or edited. Prices are texts, empty while unset. */
export interface Offer {
  images: StudyPhoto[]
  /**
   * Counts from 0, while the level that is sent counts from 1.
   */
  conditionIndex: number
  salePrice: string
  originalPrice: string
  description: string
}

/**
 * Only a missing amount becomes empty; 0 stays "0".
 */
export const amountText = (amount: Amount) => String(amount ?? '')

/**
 * Written as a negated comparison so that unreadable stock counts as sold out too: NaN > 0 is
 * false, and so is NaN <= 0.
 */
export const isSoldOut = ({ stock }: Listing) => !(Number(stock) > 0)

/** A sold-out listing is saved with one piece. */
export const stockToSend = (stored?: Listing) => Math.max(1, Number(stored?.stock) || 1)

/** The fields of every listing; `stored` is the one being edited. */
const offerFields = (offer: Offer, imageIds: string[], stored?: Listing) => ({
  ...(stored && { id: stored.id, draft: false }),
  conditionLevel: offer.conditionIndex + 1,
  conditionRemark: offer.description.trim(),
  description: offer.description.trim(),
  originalPrice: Number(offer.originalPrice) || null,
  salePrice: Number(offer.salePrice),
  stock: stockToSend(stored),
  productWeight: positiveWeight(stored?.productWeight) ? Number(stored?.productWeight) : null,
  supportBookCoupon: Number(stored?.supportBookCoupon) || 0,
  productImages: JSON.stringify(imageIds),
})

/**
 * Takes the shape of a listing, so that new entries and stored books get the same defaults: a
 * missing category becomes null and a missing quantity 1.
 */
const bookFields = (book: Listing) => ({
  listingType: listingTypes.book,
  bookCategoryId: book.bookCategoryId || null,
  isbnCode: book.isbnCode || '',
  title: book.title || '未命名图书',
  author: book.author || '',
  publisher: book.publisher || '',
  editionInfo: book.editionInfo || '',
  bookQuantity: Number(book.bookQuantity) || 1,
})

export const buildBookListing = (entry: BookEntry, imageIds: string[], delivery: DeliveryPreference) => ({
  ...bookFields({
    bookCategoryId: entry.id,
    isbnCode: entry.isbn || entry.raw.isbnCode,
    title: entry.name,
    author: entry.author,
    publisher: entry.publisher,
    editionInfo: entry.raw.specification || entry.raw.spec,
  }),
  ...offerFields(entry, imageIds),
  ...listingDeliveryFields(delivery),
})

/** Without delivery fields: the server keeps the stored ones. */
export const buildBookUpdate = (offer: Offer, imageIds: string[], stored: Listing) => ({
  ...bookFields(stored),
  ...offerFields(offer, imageIds, stored),
  originalPrice: offer.originalPrice ? Number(offer.originalPrice) : null,
})

/**
 * `offerFields` sets the remark to the description and the weight to the stored one. The tags and
 * the typed weight must therefore come after it, or they would be lost.
 */
export function buildBundleListing(form: BundleForm, imageIds: string[], stored?: Listing) {
  const { bundleTypeIndex, bundleQuantity: quantity } = form
  // Only the count of the chosen kind is filled: kind 1 with a quantity of 3 sends 0, 3 and 0.
  const countOf = (kind: number) => (kind === bundleTypeIndex ? quantity : 0)
  const tags = tagNames(form)
  return {
    listingType: bundleTypeIndex + 2,
    title: form.bundleTitle.trim(),
    bookQuantity: countOf(0),
    toyQuantity: countOf(1),
    otherQuantity: countOf(2),
    ...offerFields(form, imageIds, stored),
    ...listingDeliveryFields(form.deliveryModes),
    conditionRemark: tags.join('、'),
    productWeight: Number(form.bundleWeight),
    packageContent: JSON.stringify({ type: bundleKinds[bundleTypeIndex], quantity, tags }),
  }
}
