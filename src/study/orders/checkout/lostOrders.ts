import { getData, isLost, success, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { isStudyOrderIn, keyOfCode, studyStatus } from '@/orders/shared/studyOrder'
import { same, sameItems, verdict, type Found } from '@/payment/lostOrder'
import { deliveryTypes } from '@/shell/cards/studyListing'
import { linesOf, quantityOf, readOrderDetail, type StudyOrder } from '../record/studyOrder'
import type { OrderPayload } from './checkoutProduct'

const itemsOf = (order: StudyOrder) => linesOf(order).map((line) => [line.listingId, quantityOf(line)])

/** Whether these orders, one for each study, are what was asked for; nothing when that stays open. */
export const areOrdersOf = (orders: readonly StudyOrder[], sent: OrderPayload) =>
  verdict(
    sameItems(
      orders.flatMap(itemsOf),
      sent.items.map(({ listingId, quantity }) => [listingId, quantity]),
    ),
    ...orders.map(({ collectType }) => same(collectType, sent.deliveryType)),
    // Another address may be only the server's way of writing it.
    ...orders.map(
      ({ receiverAddress }) =>
        sent.deliveryType === deliveryTypes.pickup || receiverAddress === sent.receiverAddress || undefined,
    ),
  )

/** Looks for the orders of a request whose answer was lost; nothing when the server can't be reached. */
export async function findLostOrders(sent: OrderPayload): Promise<Found<StudyOrder[]> | undefined> {
  const fields = { pageNum: 1, pageSize: 10, tab: 'all' }
  const reply = await getData<Rows<StudyOrder>>('/client/orderSecond/query', fields, 'wutip')
  if (isLost(reply)) return undefined
  if (!success(reply) || !reply.data?.list) return 'unknown'
  const rows = rowsIn(reply.data).filter(({ status }) => keyOfCode(status) && status !== studyStatus.closed)
  const details = await Promise.all(rows.map(({ id }) => readOrderDetail(String(id))))
  if (details.includes(undefined)) return 'unknown'
  const wanted = sent.items.map(({ listingId }) => listingId)
  const orders = details
    .map((detail) => detail!.order)
    .filter((order) => linesOf(order).some(({ listingId }) => wanted.includes(listingId)))
  if (!orders.length) return 'none'
  // A paid one may be ours too, paid from the list meanwhile.
  const unpaid = orders.filter((order) => isStudyOrderIn(order, 'unpaid'))
  return areOrdersOf(unpaid, sent) ? unpaid : 'unknown'
}
