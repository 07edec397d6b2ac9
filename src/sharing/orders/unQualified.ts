import type { DateText } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Reply, type Rows } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { _xiatou, jianyi, reasonsInWords, type DictionaryRow } from '@/foundation/status/reasonLists'
import { dealTypes } from './handlingCodes'
import type { TileBook } from './sharedCopy'

export * from './handlingCodes'

/** A handling record: a shared book that was rejected at the check, taken off the shelf or donated. */
export type UnQualified = TileBook &
  Sparse<{
    /** One of `itemSources`. */
    itemSource: Code
    /** Reason ids joined by commas, perhaps followed by "@@@@" and a free text. */
    reasion: string
    /** The pavilion's proposal and the handling in force, both of `dealTypes`. */
    proposalDealType: Code
    dealType: Code
    /** One of `dealStates`. */
    dealStatus: Code
    /** The title's cover, under either name. */
    categoryImg: string
    categoryImgId: string
    /** The volumes that the record stands for. */
    bookNum: number | string
    /** The ship-back order that carries the book. */
    handleOrderId: string
    /** Empty while the sharer has not decided. */
    userConfirmationTime: DateText
    /** The code of the organisation that received a donation. */
    donateOrganize: string
    shareId: string
  }>

/** The badge on a record's picture; empty without a source. */
export const sourceName = ({ itemSource }: UnQualified) =>
  ['不合格', '下架', '个人捐赠', '团体捐赠'][Number(itemSource) - 1] ?? ''

/** The name of a handling: "捐赠山区". */
export const dealTypetext = (dealType: Code) => jianyi.find(({ id }) => id === String(dealType))?.name ?? ''

/** The reasons in words, by default from the table of the record's source. */
export function reasiontext(
  { reasion, itemSource }: UnQualified,
  reasons: readonly DictionaryRow[] | undefined = _xiatou[Number(itemSource) - 1],
) {
  return reasons ? reasonsInWords(reasion, reasons) : ''
}

/** By `dealType`, then `dealStatus`. */
const stateTexts: Record<number, Record<number, string>> = {
  1: { 1: '待捐赠', 2: '已捐赠' },
  2: { 1: '待环保处理', 2: '已环保处理' },
  3: { 1: '待取回', 2: '已取回' },
  4: { 1: '待寄回', 2: '已送达', 4: '已寄出' },
}

/** Where a decided record stands; empty while it waits for the sharer. */
export const dealStateText = ({ dealType, dealStatus }: UnQualified) =>
  Number(dealType) === dealTypes.offShelf
    ? '已下架'
    : (stateTexts[Number(dealType)]?.[Number(dealStatus)] ?? '')

export interface UnQualifiedFilter {
  /** "history": every decided record. */
  queryType?: 'history'
  dealStatus?: number
  dealType?: number
  itemSource?: number
  shareId?: string
  /** A pavilion's code. */
  onShelfWarehouseId?: string
  /** Asks for one page instead of all records. */
  pageFlag?: true
  pageNum?: number
  pageSize?: number
}

/** The user's records; read them with `rowsOf`. Only a reply that says "操作成功" counts. */
export async function queryUnQualified(
  filter: UnQualifiedFilter,
): Promise<Reply<UnQualified[] | Rows<UnQualified>> | undefined> {
  const reply = await getData<UnQualified[] | Rows<UnQualified>>(
    '/client/unQualifiedController/query',
    filter,
  )
  return reply.resultDes === '操作成功' ? reply : undefined
}
