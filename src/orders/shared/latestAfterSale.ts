import { dateMillis, type Moment } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'

/** What tells the after-sales of a study order apart. */
type ListedAfterSale = Sparse<{
  id: string
  afterSaleStatus: Code
  refundReasonCode: string
  createTime: Moment
  applyTime: Moment
}>

/** All but rejected, refunded and closed. */
const openStates = [1, 3, 4, 5, 6, 7]

export function latestAfterSale<T extends ListedAfterSale>(records?: readonly T[] | null, openOnly = false) {
  const madeAt = ({ createTime, applyTime }: T) => dateMillis(createTime || applyTime)
  return (records ?? [])
    .filter((record) => record && (!openOnly || openStates.includes(Number(record.afterSaleStatus))))
    .sort((one, other) => madeAt(other) - madeAt(one))
    .at(0)
}

/** The open after-sale, or else the newest. */
export const currentAfterSale = <T extends ListedAfterSale>(records: readonly T[]) =>
  latestAfterSale(records, true) ?? latestAfterSale(records)

/** The refund of a cancelled order is kept as an after-sale record, but nobody has asked for one. */
export const isCancelRefund = ({ refundReasonCode }: ListedAfterSale) =>
  String(refundReasonCode).startsWith('ORDER_CANCEL_')

/** The after-sale to which an order's page gives way. */
export function openAfterSale<T extends ListedAfterSale>(records: readonly T[]) {
  const requests = records.filter((record) => record.id && !isCancelRefund(record))
  return latestAfterSale(requests, true)
}

export const afterSalePageOf = (seller: boolean) =>
  seller ? '/pagesstudy/pages/afterSale' : '/pagesstudy/pages/refundApply'

/** The after-sales of an order; nothing when they can't be read. */
export async function listAfterSales<T extends ListedAfterSale>(orderId: string, seller: boolean) {
  const fields = { seller, orderId, pageNum: 1, pageSize: 100 }
  const reply = await getData<Rows<T> | T[]>('/client/personalBookstore/afterSale/list', fields, 'wutip')
  return success(reply) ? rowsIn(reply.data) : undefined
}
