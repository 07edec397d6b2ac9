import { fixed } from '@/foundation/money'
import type { Settlement, SettlementGroup } from '@/foundation/records/settlementHandOver'
import { getData, isLost, success, type Fields, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { newTotals, readOrderNew, type OrderNew, type OrderNewItem } from '@/orders/shared/orderNew'
import {
  readOrderSecond,
  secondTotal,
  type OrderSecond,
  type OrderSecondItem,
} from '@/orders/shared/orderSecond'
import { pickOrder, same, sameItems, unpaid, verdict, type Found } from '@/payment/lostOrder'
import { byCourier, type Choices } from './choices'
import type { PurchaseFee } from './purchaseFee'

type Listed = Pick<OrderNew, 'id' | 'status'>
type Read<Order, Item> = Order & Pick<OrderNew, 'address'> & { items?: Item[] | null }

/** Another total or address may be only the server's way of writing it, so neither rules an order out. */
const sameTerms = (order: Pick<OrderNew, 'address'>, total: string, choices: Choices, fee: PurchaseFee) =>
  (total === fixed(fee.totalPay) &&
    (!byCourier(choices) || order.address?.includes(choices.userAddress?.address?.trim() ?? ''))) ||
  undefined

export function isUsedOrderOf(
  order: Read<OrderSecond, Partial<OrderSecondItem>>,
  { warehouseCode, list }: SettlementGroup,
  choices: Choices,
  fee: PurchaseFee,
) {
  const held = order.items?.map(({ bookItemId }) => bookItemId)
  return verdict(
    same(order.status, unpaid),
    !order.orderLoanId,
    same(order.warehouseCode, warehouseCode),
    same(order.collectType, choices.chooseIndex + 1),
    sameItems(
      order.items?.map((item) => [item.categoryName]),
      list.map((row) => [row.categoryName]),
    ),
    list.every(({ bookItemId }) => !bookItemId || held?.includes(bookItemId)) || undefined,
    sameTerms(order, secondTotal(order), choices, fee),
  )
}

export function isNewOrderOf(
  order: Read<OrderNew, OrderNewItem>,
  { bookList, groupId }: Settlement,
  choices: Choices,
  fee: PurchaseFee,
) {
  const goods = groupId
    ? verdict(
        same(order.groupId, groupId),
        same(order.amount, bookList[0]?.amount ?? 1),
        same(order.collectType, choices.chooseIndex + 1),
      )
    : sameItems(
        order.items?.map(({ categoryName, amount }) => [categoryName, amount]),
        bookList.map(({ categoryName, amount = 1 }) => [categoryName, amount]),
      )
  return verdict(
    same(order.status, unpaid),
    goods,
    sameTerms(order, newTotals.newBookDetail(order), choices, fee),
  )
}

/** Searches the newest unpaid orders, each read in full; nothing when the server can't be reached. */
async function searchUnpaid<Order extends Listed, Item>(
  path: string,
  fields: Fields,
  readOrder: (id: string, flag: 'wutip') => Promise<Order | undefined>,
  parts: ((row: Read<Order, Item>) => boolean | undefined)[],
): Promise<Found | undefined> {
  const reply = await getData<Rows<Order>>(`${path}/query`, { pageNum: 1, pageSize: 10, ...fields }, 'wutip')
  if (isLost(reply)) return undefined
  if (!success(reply) || !reply.data?.list) return 'unknown'
  const listed = (rowsOf(reply) ?? []).filter(({ status }) => same(status, unpaid) !== false)
  const rows = await Promise.all(
    listed.map(async (row) => {
      const [order, items] = await Promise.all([
        readOrder(row.id, 'wutip'),
        getData<Item[]>(`${path}/items`, { orderId: row.id }, 'wutip'),
      ])
      return { ...row, ...order, items: items?.data }
    }),
  )
  return pickOrder(rows, parts)
}

export const findUsedOrder = (groups: SettlementGroup[], choices: Choices, fee: PurchaseFee) =>
  searchUnpaid<OrderSecond, OrderSecondItem>(
    '/client/orderSecond',
    { tab: 'pay' },
    readOrderSecond,
    groups.map((group) => (row) => isUsedOrderOf(row, group, choices, fee)),
  )

export const findNewOrder = (settlement: Settlement, choices: Choices, fee: PurchaseFee) =>
  searchUnpaid<OrderNew, OrderNewItem>(
    '/client/orderNew',
    { orderType: settlement.groupId ? 2 : 1, queryType: 'jx' },
    readOrderNew,
    [(row) => isNewOrderOf(row, settlement, choices, fee)],
  )
