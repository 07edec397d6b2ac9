import { isAnswered, postJson } from '@/foundation/request'
import { hideLoading, showLoading } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { pickingKinds } from '../operations/picking/distribut'

export interface OrderToPick {
  id: string
  /** One of `pickingKinds`. */
  orderType?: string | number | null
}

/** The query `orderIds` of the picking run: the ids of loans, purchases and mall orders, as JSON. */
const pickingIds = (orders: OrderToPick[]) =>
  JSON.stringify(
    pickingKinds.map((kind) =>
      orders.filter(({ orderType }) => Number(orderType) === Number(kind)).map(({ id }) => id),
    ),
  )

/** Opens the picking run. A refusal opens it too, since an interrupted run has no other way back in. */
export async function startPicking(orders: OrderToPick[]) {
  showLoading('加载中')
  const reply = await postJson('/client/applet/distribut/startDistribute', {
    updateBasketList: orders.map(({ id }) => ({ orderId: id })),
  })
  hideLoading()
  if (!isAnswered(reply)) return false
  return openPage('/pagesmanagement/bookMatching/BookMatchrun', { orderIds: pickingIds(orders) })
}
