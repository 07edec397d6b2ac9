import { pickOrder, verdict, type Found } from '@/basket/shared/lostOrder'
import { fixed } from '@/foundation/money'
import type { Settlement, SettlementGroup } from '@/foundation/records/settlementHandOver'
import { getData, success, type Fields, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { newTotals, readOrderNew, type OrderNew, type OrderNewItem } from '@/orders/shared/orderNew'
import {
  readOrderSecond,
  secondTotal,
  type OrderSecond,
  type OrderSecondItem,
} from '@/orders/shared/orderSecond'
import { byCourier, type Choices } from './choices'
import type { PurchaseFee } from './purchaseFee'

type Listed = Pick<OrderNew, 'id' | 'status'>
type Read<Order, Item> = Order & Pick<OrderNew, 'address'> & { items?: Item[] | null }

const unpaid = 1

/** Nothing when the server's value is missing. */
const same = (known: unknown, wanted: unknown) =>
  known == null ? undefined : String(known) === String(wanted)

/** Compares two lists of tuples in any order; nothing when a value is missing in either. */
function sameItems(known: unknown[][] | undefined, wanted: unknown[][]) {
  if (!known?.length || [...known, ...wanted].flat().some((value) => value == null)) return undefined
  return known.map(String).sort().join() === wanted.map(String).sort().join()
}

/** Another total or address may be only the server's way of writing it, so neither rules an order out. */
const sameTerms = (order: Pick<OrderNew, 'address'>, total: string, choices: Choices, fee: PurchaseFee) =>
  (total === fixed(fee.totalPay) &&
    (!byCourier(choices) || order.address?.includes(choices.userAddress?.address ?? ''))) ||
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

/** The newest unpaid orders, each read in full; nothing when the list can't be read. */
async function readUnpaid<Order extends Listed, Item>(
  path: string,
  fields: Fields,
  readOrder: (id: string, flag: 'wutip') => Promise<Order | undefined>,
) {
  const reply = await getData<Rows<Order>>(`${path}/query`, { pageNum: 1, pageSize: 10, ...fields }, 'wutip')
  if (!success(reply) || !reply.data?.list) return undefined
  const rows = (rowsOf(reply) ?? []).filter(({ status }) => same(status, unpaid) !== false)
  return Promise.all(
    rows.map(async (row) => {
      const [order, items] = await Promise.all([
        readOrder(row.id, 'wutip'),
        getData<Item[]>(`${path}/items`, { orderId: row.id }, 'wutip'),
      ])
      return { ...row, ...order, items: items?.data }
    }),
  )
}

export async function findUsedOrder(
  groups: SettlementGroup[],
  choices: Choices,
  fee: PurchaseFee,
): Promise<Found> {
  const rows = await readUnpaid<OrderSecond, OrderSecondItem>(
    '/client/orderSecond',
    { tab: 'pay' },
    readOrderSecond,
  )
  if (!rows) return 'unknown'
  return pickOrder(
    rows,
    groups.map((group) => (row) => isUsedOrderOf(row, group, choices, fee)),
  )
}

export async function findNewOrder(
  settlement: Settlement,
  choices: Choices,
  fee: PurchaseFee,
): Promise<Found> {
  const fields = { orderType: settlement.groupId ? 2 : 1, queryType: 'jx' }
  const rows = await readUnpaid<OrderNew, OrderNewItem>('/client/orderNew', fields, readOrderNew)
  return rows ? pickOrder(rows, [(row) => isNewOrderOf(row, settlement, choices, fee)]) : 'unknown'
}
