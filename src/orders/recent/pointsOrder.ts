import { time } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'
import { statusTone, type Code } from '@/foundation/status/statusNames'
import { addressOf } from '@/runtime/routeTable'
import type { LatelyOrder } from '../shared/latelyOrder'

/** An order of the points mall. Its fields come under either of two spellings. */
type OrderProduct = Sparse<
  Record<'orderStatus' | 'order_status' | 'orderVerifyType' | 'order_verify_type', Code> &
    Record<'collectType' | 'collect_type' | 'quantity' | 'amount', Code> &
    Record<'id' | 'productCover' | 'product_cover', string> &
    Record<'orderTime' | 'order_time' | 'createTime' | 'create_time', string>
>

export type PointsRow = LatelyOrder & Sparse<{ orderProduct: OrderProduct }>

const statusNames = ['待支付', '待发货', '待收货', '已完成', '已取消', '发货失败']
const verifyNames: Partial<Record<string, string>> = { 2: '未核销', 3: '已核销' }
const badges: Partial<Record<string, number>> = { 0: 2, 3: 4, 4: 1, 5: 2 }
const pages = { 1: 'selfOrdering', 3: 'virtualOrdering' } as const

/** What the row of a points order shows, and where it leads. */
export function pointsOrderRow(row: PointsRow) {
  const order = row.orderProduct ?? {}
  const id = order.id || row.id || ''
  const status = String(order.orderStatus ?? order.order_status)
  const collectType = Number(order.collectType ?? order.collect_type)
  const verifyType = String(order.orderVerifyType ?? order.order_verify_type)
  const atPavilion = collectType === 1 && status === '1'
  const page = collectType === 1 || collectType === 3 ? pages[collectType] : 'expressOrdering'

  return {
    id,
    statusText: (atPavilion && verifyNames[verifyType]) || statusNames[parseInt(status)] || '待处理',
    tone: statusTone(badges[status] ?? 3),
    cover: (order.productCover ?? order.product_cover)?.split(',')[0]!.trim(),
    quantity: [order.quantity, order.amount].map(Number).find((count) => count > 0) ?? 1,
    orderTime: time(
      (order.orderTime ?? order.order_time) || (order.createTime ?? order.create_time) || null,
      'qu',
    ),
    button: status === '0' ? '支付' : atPavilion && verifyType === '2' ? '去核销' : undefined,
    address: addressOf(`pagesPoints/spendPoints/${page}`, { id }),
  }
}
