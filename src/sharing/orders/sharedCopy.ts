import type { DateText } from '@/foundation/format/dates'
import { imageIds, type ImageValue } from '@/foundation/format/images'
import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { openPage } from '@/runtime/pages'

/** What every tile of a sharer's book shows. */
export type TileBook = Sparse<{
  id: string
  categoryName: string
  author: string
  smallImgId: string
  frontImgId: string
  /** The pavilion's photos, joined by commas. */
  qualifiedImg: string
  borrowingTimes: number | string
}>

/** A copy that stands in a pavilion for its sharer. Each list sends only some of the fields. */
export type SharedCopy = TileBook &
  Sparse<{
    categoryId: string
    categoryStatus: Code
    shareId: string
    shareTime: DateText
    /** The pavilion's code. */
    warehouseId: string
    /** 1 lent for a fee, 2 lent for free, 3 read on site only */
    shareBookFreeType: Code
    /** 1 may be resold, 2 borrowing only */
    secondHandBookType: Code
    /** The title's base price as a used book. */
    secondPrice: Amount
  }>

export type SoldCopy = TileBook &
  Sparse<{
    /** The sharer's income; 0 until it has been worked out. */
    secondHandTransactionPrice: Amount
  }>

/** The sharer's lists of copies, as the copy page takes them in its query `cactive`. */
export const copyLists = { shared: 0, sold: 1, offShelf: 2, donated: 3, toHandle: 4 } as const

/** The first picture in any of these fields. Some hold the text "null" for none. */
export const firstImage = (...fields: ImageValue[]) =>
  fields.flatMap(imageIds).find((id) => id !== 'null') ?? ''

export const copyImage = (copy: TileBook) => firstImage(copy.smallImgId, copy.frontImgId, copy.qualifiedImg)

export const borrowedText = ({ borrowingTimes }: TileBook) =>
  Number(borrowingTimes) ? `${borrowingTimes}人借阅` : ''

interface CopyFilter {
  pageNum?: number
  pageSize: number
  /** A part of the title. */
  categoryName?: string
  /** One borrow type, or several joined by commas. */
  shareBookFreeType?: string | number
  secondHandBookType?: number
  /** Only copies in members-only pavilions. */
  insideWarehouse?: boolean
}

/** One page of the user's copies that are being shared. */
export const bookShareItemsQueryByUser = (filter: CopyFilter) =>
  getData<Rows<SharedCopy>>('/client/bookShare/bookShareItemsQueryByUser', { status: 1, ...filter })

/** One page of the user's sold copies; with `shareId`, of one share order. */
export const bookShareSellItemsQueryByUser = (pageNum: number, shareId?: string) =>
  getData<Rows<SoldCopy>>('/client/bookShare/bookShareSellItemsQueryByUser', {
    pageNum,
    pageSize: 12,
    shareId,
  })

const copyPage = '/pagesshare/pages/bookDetails'

/** `showRetrieve` "organization" hides the retrieval there. */
export const openSharedCopy = ({ id }: SharedCopy, showRetrieve?: string) =>
  openPage(copyPage, { id, from: 1, cactive: copyLists.shared, showRetrieve })

/** No request reads one handling record, so the whole of it travels in the query. */
export function openHandledCopy(
  record: TileBook & { categoryImg?: ImageValue },
  list: 'offShelf' | 'donated',
) {
  const pictures = {
    qualifiedImg: firstImage(record.qualifiedImg),
    categoryImg: firstImage(record.categoryImg),
  }
  return openPage(copyPage, {
    item: JSON.stringify({ ...record, ...pictures }),
    from: 2,
    cactive: copyLists[list],
  })
}
