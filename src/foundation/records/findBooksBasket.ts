import { getStorage, setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import type { City } from '../place/region'

/** A copy of a members-only pavilion that the reader has put aside, and the region chosen at that time. */
export interface PhoneBasketEntry {
  bookItemId: string
  regionId?: City['id']
}

const key = 'findBooksBasket'

function all(): PhoneBasketEntry[] {
  const entries = getStorage(key)
  return Array.isArray(entries) ? entries.filter(Boolean) : []
}

const entryOf = (bookItemId: string): PhoneBasketEntry => ({
  bookItemId,
  regionId: getStorage('cityName')?.id,
})

const without = (...ids: string[]) => all().filter(({ bookItemId }) => !ids.includes(bookItemId))

const has = (bookItemId: string) => all().some((entry) => entry.bookItemId === bookItemId)

/** Adds a copy and shows a toast; false if it was already in the basket. */
function add(bookItemId: string): boolean {
  const isNew = !has(bookItemId)
  if (isNew) setStorage(key, [...all(), entryOf(bookItemId)])
  if (isNew) showToast('添加成功', { icon: 'success', duration: 2000 })
  else showToast('当前图书已经加入书篮', { duration: 2000 })
  return isNew
}

const remove = (...bookItemIds: string[]) => setStorage(key, without(...bookItemIds))

/** Puts another copy in place of one that is in the basket; it comes first. */
function replace(bookItemId: string, by: string) {
  if (has(bookItemId)) setStorage(key, [entryOf(by), ...without(bookItemId, by)])
}

const count = () => all().length

/**
 * The local basket: copies from members-only pavilions, without duplicates. Every change re-reads storage, so a stale
 * list is never written back.
 */
export const findBooksBasket = { all, has, add, remove, replace, count }
