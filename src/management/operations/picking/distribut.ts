import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Fields, type Rows } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { isPickingIn, pickingKind, type PickingKind } from './pickingStatus'

export * from './pickingStatus'

/** A picking order: one customer's order, to be gathered from the shelves of one pavilion. */
export type Distribut = { id: string } & Sparse<{
  /** See `pickingKind`. */
  orderType: Code
  /** The customer's order, of whichever kind. */
  loanOrderId: string
  amount: Code
  /** See `pickingStatus`. */
  status: Code
  warehouseCode: string
  warehouseName: string
  /** The destination. */
  combinedWarehouseCode: string
  combinedWarehouseName: string
  matchStartTime: string
  matchFinishTime: string
  matchEndTime: string
}>

/** A copy to take from its lattice, or a line of goods. */
export type PickingItem = { id: string } & Sparse<{
  /** The picking order. */
  disOrderId: string
  loanOrderId: string
  bookItemId: string
  latticeId: string
  warehouseId: string
  categoryName: string
  author: string
  smallImgId: string
  frontImgId: string
  productName: string
  productImage: string
  quantity: Code
  /** Allocated to the order or found on its shelf, or not. */
  matchStatus: Code
}>

/** In the order of the lists in the query `orderIds`. */
export const pickingKinds = [pickingKind.loan, pickingKind.purchase, pickingKind.goods] as const

const kindNames: Record<string, string> = { 1: '借书单', 4: '购书单', 5: '商城订单' }

export const kindName = ({ orderType }: Distribut) => kindNames[orderType ?? ''] ?? ''
export const isToPick = (order: Distribut) => isPickingIn(order, 'toPick')

/** The run that gathers it is over. */
export const isPicked = (order: Distribut) => isPickingIn(order, 'picked', 'inTransfer', 'done', 'notFound')

/** The books go on to another pavilion. */
export const goesOn = (order: Distribut) =>
  String(order.combinedWarehouseCode ?? '') !== String(order.warehouseCode ?? '')

const succeeded = { name: '成功', tone: 'badge-success' }
const unknown = { name: '未知', tone: 'badge-soft' }

const states: Record<string, { name: string; tone: string; result: typeof unknown }> = {
  1: { name: '待配货', tone: 'badge-price', result: unknown },
  2: { name: '配货成功', tone: 'badge-success', result: succeeded },
  3: { name: '调配中', tone: 'badge-brand', result: succeeded },
  4: { name: '已完成', tone: 'badge-soft', result: succeeded },
  5: { name: '已取消', tone: 'badge-soft', result: unknown },
  6: { name: '配货失败', tone: 'badge-danger', result: { name: '失败', tone: 'badge-danger' } },
}

export const pickingState = ({ status }: Distribut) =>
  states[status ?? ''] ?? { name: '', tone: '', result: unknown }

/** Reads the query `orderIds`; a broken one gives three empty lists. */
export function parseOrderIds(text = ''): Record<PickingKind, string[]> {
  let lists: unknown[] = []
  try {
    lists = [...JSON.parse(text)]
  } catch {
    // The page then shows its empty state.
  }
  const idsAt = (index: number) => (Array.isArray(lists[index]) ? lists[index].map(String) : [])
  return { 1: idsAt(0), 4: idsAt(1), 5: idsAt(2) }
}

export const allIds = (ids: Record<PickingKind, string[]>) => pickingKinds.flatMap((kind) => ids[kind])

export const queryPickingOrders = (fields: Fields) =>
  getData<Rows<Distribut>>('/client/applet/distribut/query', fields)

export const queryUnDistribut = (ids: string[], orderType: Code) =>
  getData<PickingItem[]>('/client/applet/distribut/queryUnDistribut', { disIds: ids.join(','), orderType })
