import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { zhekou } from '@/foundation/request/parameters'
import { getData, post, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import {
  hasPavilion,
  isProduct,
  setBasketBookStatus,
  type BasketWarehouseGroup,
  type BookBasketCategory,
  type NewBookRow,
} from '../bookBasket'
import {
  pruneHaowuQtyCacheByBasket,
  removeHaowuQtyFromCache,
  setHaowuItemStatus,
  upsertHaowuQtyInCache,
} from '../haowuQuantities'
import type { PlacedRow } from './gates'

/** What the basket holds of one pavilion, as a card shows it. */
interface BasketCard {
  /** Both empty for rows that belong to no pavilion. */
  warehouse: string
  warehouseCode: string
  list: PlacedRow[]
}

const withStatus = (row: BookBasketCategory) =>
  isProduct(row) ? setHaowuItemStatus(row) : setBasketBookStatus(row)

/** The cards to draw; a group without any code is left out. */
function cardsOf(groups: readonly BasketWarehouseGroup[]): BasketCard[] {
  const all = groups.flatMap(({ bookBasketCategoryList }) => bookBasketCategoryList ?? [])
  pruneHaowuQtyCacheByBasket(all.filter(isProduct))
  return groups.flatMap(({ warehouse, warehouseCode, bookBasketCategoryList: rows }) => {
    if (!warehouseCode || !rows?.length) return []
    const place = {
      warehouse: warehouse ?? '',
      warehouseCode: hasPavilion(warehouseCode) ? warehouseCode : '',
    }
    return { ...place, list: rows.map((row) => ({ ...withStatus(row), ...place })) }
  })
}

/** The basket that the server keeps: books and products by pavilion, and new books. */
export function useServerBasket() {
  const basketList = shallowRef<BasketCard[]>([])
  const lisNew = shallowRef<NewBookRow[]>([])
  const state = ref<'loading' | 'done' | 'failed'>('loading')
  const newest = latest()
  /** Rows that are being deleted: a stale response must not bring them back. */
  const leaving = new Set<string>()
  /** Whoever has just deleted the last row need not wait to hear that the basket is empty. */
  let isEmptied = false
  /** The amounts of new books that are on their way to the server. */
  const wanted = new Map<string, number>()
  /** Those that the newest load may not know yet. */
  let chosen = new Map<string, number>()

  function show(cards: BasketCard[], newBooks: NewBookRow[]) {
    const stays = ({ id }: { id: string }) => !leaving.has(id)
    basketList.value = cards
      .map((card) => ({ ...card, list: card.list.filter(stays) }))
      .filter(({ list }) => list.length)
    lisNew.value = newBooks.filter(stays)
  }

  const withAmount = (row: NewBookRow) => ({ ...row, time: chosen.get(row.id) ?? (Number(row.time) || 1) })

  /** The rows stay while it loads, and after a failure. */
  async function getBasketData() {
    if (!store.loginStatus) {
      newest.drop()
      // For whoever logs in next.
      state.value = 'loading'
      return show([], [])
    }
    if (!basketList.value.length && !lisNew.value.length && !isEmptied) state.value = 'loading'
    isEmptied = false
    chosen = new Map(wanted)
    void zhekou()
    const answers = await newest(
      Promise.all([
        getData<BasketWarehouseGroup[]>('/client/bookBasket/queryByWareHouse'),
        getData<NewBookRow[]>('/client/bookBasket/queryNewBook'),
      ]),
    )
    if (!answers) return
    const [groups, newBooks] = answers
    show(
      success(groups) ? cardsOf(groups.data ?? []) : basketList.value,
      success(newBooks) ? (newBooks.data ?? []).map(withAmount) : lisNew.value,
    )
    if (success(groups)) state.value = 'done'
    else if (state.value === 'loading') state.value = 'failed'
  }

  /** Takes rows out of the basket. True when the server has deleted any; what it keeps comes back with the next load. */
  async function deleteData(ids: readonly string[]) {
    for (const row of basketList.value.flatMap(({ list }) => list))
      if (isProduct(row) && ids.includes(row.id)) removeHaowuQtyFromCache(row)
    for (const id of ids) leaving.add(id)
    show(basketList.value, lisNew.value)
    isEmptied = true
    const replies = await Promise.all(ids.map((id) => post('/client/bookBasket/delete', { id })))
    for (const id of ids) leaving.delete(id)
    return replies.some(success)
  }

  /** How many of a product. */
  function jiagouHaowu(row: PlacedRow, time: number) {
    upsertHaowuQtyInCache(row, time)
    basketList.value = basketList.value.map((card) =>
      card.list.includes(row)
        ? { ...card, list: card.list.map((one) => (one === row ? { ...row, time } : one)) }
        : card,
    )
  }

  function setTime(id: string, time: number) {
    chosen.set(id, time)
    lisNew.value = lisNew.value.map((row) => (row.id === id ? { ...row, time } : row))
  }

  /** How many of a new book. Updates optimistically; quick taps are merged into one request for the last figure. */
  async function jiagouweuche({ id, categoryId, time }: NewBookRow, amount: number) {
    const isAsking = wanted.has(id)
    wanted.set(id, amount)
    setTime(id, amount)
    if (isAsking) return
    for (let kept = time; wanted.get(id) !== kept;) {
      const next = wanted.get(id)!
      const reply = await post('/client/bookBasket/add', { categoryId, amount: next, type: 2 })
      if (success(reply)) kept = next
      else {
        setTime(id, kept)
        break
      }
    }
    wanted.delete(id)
  }

  return { basketList, lisNew, state, getBasketData, deleteData, jiagouHaowu, jiagouweuche }
}
