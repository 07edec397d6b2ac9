import { imageAddress } from '@/foundation/format/images'
import { fixed, mul } from '@/foundation/money'
import { publisherOf, type Title } from '@/foundation/records/bookCategory'
import type { Sparse } from '@/foundation/records/sparse'
import { defaultCondition } from '../form/conditions'
import type { Offer } from '../form/listingBody'
import { conditionDiscount, discounted, type Pricing } from '../form/pricing'
import type { BookInformation } from './bookInformation'

/** A title as the lookup by ISBN gives it. */
export type CatalogueRow = Title &
  Sparse<Record<'bookName' | 'name' | 'authorName' | 'imageId' | 'specification' | 'spec', string>>

/** A catalogue title that can be listed. */
export interface StudyBook extends BookInformation {
  id: string
  cover: string
  raw: CatalogueRow
}

/** A book on the publish page's list. */
export interface BookEntry extends StudyBook, Offer {
  /** Tells two copies of one title apart. */
  key: number
  /** The seller has set the price, so no suggestion replaces it. */
  priceCustomized: boolean
}

export const candidateOf = (row: CatalogueRow, isbn: string): StudyBook => ({
  id: row.id ?? '',
  name: row.categoryName || row.bookName || row.name || '未命名图书',
  author: row.author || row.authorName || '作者信息待完善',
  publisher: publisherOf(row) || '出版社信息待完善',
  cover: imageAddress(row.smallImgId || row.imageId || row.frontImgId),
  isbn: row.isbnCode || isbn,
  originalPrice: String(row.fixedPrice || ''),
  raw: row,
})

let lastKey = 0

export const entryOf = (book: StudyBook): BookEntry => ({
  ...book,
  key: ++lastKey,
  images: [],
  conditionIndex: defaultCondition,
  description: '',
  salePrice: '',
  priceCustomized: false,
})

const bookSecondPrice = ({ raw }: BookEntry) => Math.max(0, Number(raw.secondPrice) || 0)

/** Prices a book by its condition, unless the seller has set a price or nothing can be suggested. */
export function applySuggestedPrice(entry: BookEntry, { secondHandDiscounts }: Pricing) {
  const suggested = mul(bookSecondPrice(entry), conditionDiscount(entry.conditionIndex, secondHandDiscounts))
  if (suggested > 0 && !entry.priceCustomized) entry.salePrice = fixed(suggested)
}

export type BatchPriceMode = 'discount' | 'fixed'

const isDiscount = (tenths: number) => tenths >= 0.1 && tenths <= 10

/** What a discount makes of a book's second-hand price, which no page shows; empty when it can't be told. */
export const discountedPrice = (entry: BookEntry, typed: string) =>
  isDiscount(Number(typed)) && bookSecondPrice(entry) ? discounted(bookSecondPrice(entry), Number(typed)) : ''

/** Prices all entries, or none: then the result says why. */
export function applyBatchPrice(entries: BookEntry[], mode: BatchPriceMode, typed: string) {
  const value = Number(typed)
  if (!entries.length) return '请选择需要改价的图书'
  if (mode === 'fixed' && !(Number(fixed(value)) > 0)) return '请输入正确的固定金额'
  if (mode === 'discount') {
    if (!isDiscount(value)) return '请输入0.1～10折'
    const unpriced = entries.find((entry) => !bookSecondPrice(entry))
    if (unpriced) return `《${unpriced.name}》缺少二手定价`
  }
  for (const entry of entries) {
    entry.salePrice = mode === 'fixed' ? fixed(value) : discountedPrice(entry, typed)
    entry.priceCustomized = true
  }
}

/** Why the books can't be published yet. */
export function booksRefusal(books: BookEntry[]) {
  const unseen = books.find(({ images }) => !images.length)
  if (unseen) return `请为《${unseen.name}》上传实拍`
  const unpriced = books.find(({ salePrice }) => !Number(salePrice))
  return unpriced && `请填写《${unpriced.name}》的售价`
}
