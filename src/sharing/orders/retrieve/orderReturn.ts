import { createdOnce } from '@/foundation/async/createdOnce'
import { momentOf, type DateText } from '@/foundation/format/dates'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, isLost, noReply, postJson, success, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'
import type { TileBook } from '../sharedCopy'
import { returnStates } from './returnStates'

export * from './returnStates'

/** A sharer's order to take copies back from one pavilion. */
export type OrderReturn = Sparse<{
  id: string
  /** One of `returnStates`. */
  status: Code
  orderTime: DateText
  warehouseCode: string
  contactPhone: string
  /** In list rows: covers and titles of the copies; read them with `bracketed`. */
  bookImgs: string
  bookCategoryNames: string
}>

export type OrderReturnItem = TileBook & Sparse<{ bookItemId: string; latticeId: string }>

/** The chosen copies that stand in one pavilion. */
export type RetrieveGroup = Sparse<{ bookWarehouse: Pavilion; bookItemCategoryList: TileBook[] }>

/** By `status` - 1: the name, and the picture of `statusTone`. */
export const returnBadges = [
  { name: '待取回', picture: 2 },
  { name: '已完成', picture: 3 },
  { name: '已取消', picture: 1 },
]

/** The day on which a copy will have been shared for a year; empty once it has been. */
export function retrievableFrom(shareTime: DateText) {
  const day = new Date(momentOf(shareTime))
  day.setFullYear(day.getFullYear() + 1)
  return day.getTime() > Date.now() ? `${day.getFullYear()}年${day.getMonth() + 1}月${day.getDate()}日` : ''
}

/** After these the server takes the copies for fetched. */
export const daysToFetch = 30

/** The entries of "[a, , c]". Empty ones stay, because covers and titles are matched by position. */
export const bracketed = (text?: string | null) =>
  text
    ? String(text)
        .slice(1, -1)
        .split(',')
        .map((entry) => entry.trim())
    : []

const pageSize = 20

export const queryUserReturnItem = (pageNum: number, searchName: string) =>
  getData<Rows<TileBook>>('/client/bookItem/queryUserReturnItem', { pageNum, pageSize, searchName })

export const queryOrderReturns = (pageNum: number, status: string) =>
  getData<Rows<OrderReturn>>('/client/orderReturn/query', { pageNum, pageSize, status })

/** `usePagedList` options for both: their pages promise only the rows. */
export const returnPaging = { pageSize, inferEnd: true }

const bookItemList = (ids: readonly TileBook['id'][]) => ids.map((id) => ({ id }))

export const queryItemWarehouseInfo = (ids: string[]) =>
  postJson<RetrieveGroup[]>('/client/orderReturn/queryItemWarehouseInfo', { bookItemList: bookItemList(ids) })

export const orderReturnDetail = (orderId?: string) =>
  getData<OrderReturn>('/client/orderReturn/detail', { orderId })

export const orderReturnItems = (orderId?: string) =>
  getData<OrderReturnItem[]>('/client/orderReturn/items', { orderId })

/** The waiting orders that carry some of these copies. */
async function ordersOf(ids: TileBook['id'][]) {
  const reply = await queryOrderReturns(1, String(returnStates.waiting))
  if (!success(reply)) return { ...reply, data: undefined }
  const orders = rowsIn(reply.data).filter(({ id }) => id)
  const contents = await Promise.all(orders.map(({ id }) => orderReturnItems(id!)))
  if (contents.some(isLost)) return noReply
  const carries = (_: OrderReturn, place: number) =>
    rowsIn(contents[place]!.data).some(({ bookItemId }) => ids.map(String).includes(String(bookItemId)))
  const found = orders.filter(carries)
  return { ...reply, data: found.length ? found : undefined }
}

/** Ordered copies are no longer offered, so after a lost answer the page itself must lead to their order. */
export const addOrderReturn = createdOnce(
  ({ ids, contactPhone }: { ids: TileBook['id'][]; contactPhone: string }) =>
    postJson<OrderReturn[]>('/client/orderReturn/addOrder', {
      bookItemList: bookItemList(ids),
      contactPhone,
    }),
  ({ ids }) => ordersOf(ids),
  { repeatable: true, looksAtOnce: true },
)
