import type { BookType, Title } from './bookCategory'
import type { BookItem } from './bookItem'
import { setAddress } from '../place/addresses'
import { store } from '../store'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { type RoutePath, addressOf } from '@/runtime/pages'

/** A book that a checkout prices and orders: its title, with the copy if one was chosen. */
export type SettlementRow = Title & {
  /** The copy, and where it stands. */
  bookItemId?: string
  latticeId?: string
  shareBookFreeType?: BookItem['shareBookFreeType']
  /** The condition in which it is bought; the used-copy checkout reads it in `bookList` from `shujiahao`. */
  secondHandFineness?: number | string
  shujiahao?: { id?: string; latticeId?: string; secondHandFineness?: number | string }
  /** Of new books. */
  amount?: number
  activityDiscount?: number | string | null
}

/** What is ordered from one pavilion. */
export interface SettlementGroup {
  warehouse: string
  warehouseCode: string
  list: SettlementRow[]
}

/** The checkout's draft. */
export interface Settlement {
  bookList: SettlementRow[]
  /** Of the loan. */
  day: number
  /** 4: a group buy */
  booktype?: BookType | 4
  groupId?: string
  groupName?: string
}

export const readSettlement = () => getStorage('settlement')
export const readSettlementNew = () => getStorage('settlementNew') ?? []

/** Stores the draft order for the checkout page. New books belong to no pavilion, so they have no groups. */
export function writeSettlement(settlement: Settlement, groups?: SettlementGroup[]) {
  if (groups) setStorage('settlementNew', groups)
  setStorage('settlement', settlement)
}

/** Groups basket rows by pavilion. Each row's id is replaced by its title id, which is the checkout's key. */
export function groupByPavilion(
  rows: readonly (SettlementRow & Omit<SettlementGroup, 'list'>)[],
): SettlementGroup[] {
  const groups = new Map<string, SettlementGroup>()
  for (const row of rows) {
    const { warehouse, warehouseCode, categoryId, id } = row
    const group = groups.get(warehouseCode) ?? { warehouse, warehouseCode, list: [] }
    group.list.push({ ...row, id: categoryId || id })
    groups.set(warehouseCode, group)
  }
  return [...groups.values()]
}

const checkouts: Record<BookType | 4, RoutePath> = {
  0: 'pagesbookBasket/pages/settlement',
  1: 'pagesbookBasket/pages/settlementBuynew',
  2: 'pagesbookBasket/pages/settlementBuyused',
  4: 'pagesbookBasket/pages/settlementBuygroup',
}

interface Order extends Settlement {
  groups?: SettlementGroup[]
  /** The books are looked for in their pavilion, or have been scanned on its shelf. */
  findBooks?: boolean
  isScanBook?: boolean
  /** The used copy that is bought is the scanned one, so it can't be sent by courier. */
  isSecondScanCode?: boolean
  /** The pavilion whose record the checkout reads besides. */
  pavilion?: string
}

/** Resets what an earlier checkout has left: its "paid" flag would close this one as soon as it shows. */
export function beginCheckout(isSecondScanCode = false) {
  store.SET_BORROW_STATUS({ key: 'settlementStatus', status: false })
  if (isSecondScanCode) setStorage('isSecondScanCode', 'isSecondScanCode')
  else removeStorage('isSecondScanCode')
}

/** Hands an order over and opens the checkout that `booktype` names. False when it did not open. */
export async function openSettlement({
  groups,
  findBooks,
  isScanBook,
  isSecondScanCode,
  pavilion,
  ...settlement
}: Order): Promise<boolean> {
  beginCheckout(isSecondScanCode)
  writeSettlement(settlement, groups)
  const checkout = addressOf(checkouts[settlement.booktype ?? 0], { findBooks, isScanBook })
  return setAddress(checkout, Boolean(pavilion), pavilion)
}
