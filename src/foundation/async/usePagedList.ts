import { ref, shallowRef } from 'vue'
import { success, type Reply, type Rows } from '../request'
import { nextPage } from '../request/paging'
import { rowsIn } from '../request/rowsOf'

export type ListState = 'loading' | 'more' | 'empty' | 'failed' | 'end'

export interface PagedListOptions<T> {
  /** A row's unique key, used to drop duplicates when pages shift on the server. */
  key?: (row: T) => unknown
  pageSize?: number
  /** For replies that may not name a next page: `total`, or else a full page, tells that there is one. */
  inferEnd?: boolean
  /** A row that comes again replaces the one shown, instead of being dropped. */
  merge?: boolean
  /** Which rows are shown; the others still count for the paging. */
  keep?: (row: T) => unknown
}

/**
 * A paginated list. `ask` requests one page; the page number advances only on success, and responses to requests made
 * before `reload` are ignored.
 */
export function usePagedList<T extends object>(
  ask: (pageNum: number, pageSize: number) => Promise<Reply<Rows<T> | T[]> | undefined>,
  {
    key = (row) => (row as { id?: unknown }).id,
    pageSize = 10,
    inferEnd,
    merge,
    keep,
  }: PagedListOptions<T> = {},
) {
  const rows = shallowRef<T[]>([])
  const total = ref(0)
  const state = ref<ListState>('loading')
  const busy = ref(false)
  let next = 1
  let run = 0

  async function load(own: number) {
    busy.value = true
    const pageNum = next
    const reply = await ask(pageNum, pageSize).catch(() => undefined)
    if (own !== run) return
    busy.value = false
    if (!success(reply)) {
      state.value = 'failed'
      return
    }
    const list = rowsIn(reply.data)
    const page = Array.isArray(reply.data) ? undefined : reply.data
    const known = new Set(pageNum === 1 ? [] : rows.value.map(key))
    const kept = keep ? list.filter(keep) : list
    const fresh = kept.filter((row) => {
      const id = key(row)
      if (id === undefined || id === null) return true
      return !known.has(id) && known.add(id)
    })
    rows.value = pageNum === 1 ? fresh : [...rows.value, ...fresh]
    if (merge) {
      const newest = new Map<unknown, T>(kept.map((row) => [key(row) ?? row, row]))
      rows.value = rows.value.map((row) => newest.get(key(row)) ?? row)
    }
    total.value = Number(page?.total) || rows.value.length
    const more = inferEnd
      ? nextPage(reply.data, list, pageNum, pageSize)
      : (page?.hasNextPage ?? Number(page?.nextPage))
    next = Math.max(pageNum + 1, inferEnd ? Number(more) : 0)
    const last = !list.length || !more
    state.value = !last ? 'more' : rows.value.length ? 'end' : 'empty'
  }

  /** Starts again from the first page; the rows stay until the new ones are there, unless `clear` is given. */
  async function reload({ clear = false } = {}) {
    next = 1
    if (clear) rows.value = []
    if (!rows.value.length) state.value = 'loading'
    await load(++run)
  }

  /**
   * Loads the next page unless a request is in flight or the list has ended; after a failure it retries the same page.
   */
  async function loadMore() {
    if (busy.value || state.value === 'end' || state.value === 'empty') return
    await load(run)
  }

  /** Replaces one row, or removes it when `change` returns undefined. */
  function update(id: unknown, change: (row: T) => T | undefined) {
    rows.value = rows.value.flatMap((row) => (key(row) === id ? (change(row) ?? []) : row))
    if (!rows.value.length && state.value === 'end') state.value = 'empty'
  }

  return { rows, total, state, busy, reload, loadMore, update }
}

export type PagedList<T extends object> = ReturnType<typeof usePagedList<T>>
