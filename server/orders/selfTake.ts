import { fetchTypes } from '@/foundation/records/bookWarehouse'
import { writeOffSteps } from '@/foundation/writeOff/writeOffCodes'
import { isByScan, isScanned, verifyTypes } from '@/loans/shared/loanCodes'
import { onWriteOff } from '../foundation/wechatApplet'
import type { Db } from '../framework/records'
import { get, ownOrder, post, refuse } from '../framework/routes'
import { keeperOf } from '../management/keepers'
import { copyOf, type BookItem } from '../records/copies'
import type { LoanOrderItem, OrderLoan } from '../records/loans'
import { pavilionOf } from '../records/pavilions'
import type { OrderSecond } from '../records/usedOrders'

/** A kind of order whose books the reader takes at a pavilion. */
export interface Kind<Order extends OrderLoan | OrderSecond> {
  /** See `writeOffKinds`. */
  orderType: number
  orders: (db: Db) => Order[]
  items: (db: Db) => LoanOrderItem[]
  /** The status in which the books wait to be taken. */
  waits: number
  /** What becomes of an order whose books have been taken. */
  taken: (order: Order) => Partial<Order>
  /** What it brings to the owners of its books. */
  thank?: (db: Db, copy: BookItem, order: Order) => void
}

const itemsOf = (db: Db, kind: Pick<Kind<never>, 'items'>, orderId: string) =>
  kind.items(db).filter(({ loanOrderId }) => loanOrderId === orderId)

/**
 * Whether the keeper of a pavilion that gives out books has scanned the reader's code. Who scanned a copy at its
 * shelf has it in hand already, and shows the code on the way out.
 */
function isWrittenOff(db: Db, order: OrderLoan | OrderSecond) {
  const asksForScan = pavilionOf(db, order.warehouseCode)?.orderFetchType === fetchTypes.byScan
  return !asksForScan || isByScan(order) || isScanned(order)
}

/** Registers the kind's item list, the reader's confirmation and the keeper's scan. */
export function answerSelfTake<Order extends OrderLoan | OrderSecond>(path: string, kind: Kind<Order>) {
  get(`${path}/items`, (call) => itemsOf(call.db, kind, ownOrder(kind.orders(call.db), call).id))

  post(`${path}/userConfirmOrderSelfTakeFinish`, (call) => {
    const order = ownOrder(kind.orders(call.db), call)
    if (order.status !== kind.waits) refuse('当前订单不可取书')
    if (!isWrittenOff(call.db, order)) refuse('请先让书阁管理员扫码确认')
    Object.assign(order, kind.taken(order))
    for (const { bookItemId } of itemsOf(call.db, kind, order.id)) {
      const copy = copyOf(call.db, bookItemId)
      if (copy && copy.shareUserId !== order.userId) kind.thank?.(call.db, copy, order)
    }
  })

  onWriteOff(kind.orderType, (db, keeper, orderId, data) => {
    const order = kind.orders(db).find(({ id }) => id === orderId) ?? refuse('订单不存在')
    keeperOf(db, keeper, String(data.returnWarehouseCode || order.warehouseCode))
    if (Number(data.orderFetchType) === writeOffSteps.pickUp) order.orderVerifyType = verifyTypes.scanned
  })
}
