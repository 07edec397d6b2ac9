import { ref, shallowRef } from 'vue'
import { success, type Reply, type Rows } from '../request'

export type ListState = 'loading' | 'more' | 'empty' | 'failed' | 'end'

export interface PagedListOptions<T> {
  /** What makes a row one row; a row that comes again (the list grew meanwhile) is not shown twice. */
  key?: (row: T) => unknown
  pageSize?: number
}

/**
 * A list that grows page by page. `ask` gets the page number and answers the server's reply; the number rises only
 * when a page has come, and what was asked before `reload` is dropped.
 */
export function usePagedList<T extends object>(
  ask: (pageNum: number, pageSize: number) => Promise<Reply<Rows<T> | T[]> | undefined>,
  { key = (row) => (row as { id?: unknown }).id, pageSize = 10 }: PagedListOptions<T> = {},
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
    const data = (reply.data ?? { list: [] }) as Rows<T> | T[]
    const list = Array.isArray(data) ? data : (data.list ?? [])
    const known = new Set(pageNum === 1 ? [] : rows.value.map(key))
    const fresh = list.filter((row) => {
      const id = key(row)
      if (id === undefined) return true
      return !known.has(id) && known.add(id)
    })
    rows.value = pageNum === 1 ? fresh : [...rows.value, ...fresh]
    total.value = (!Array.isArray(data) && data.total) || rows.value.length
    next = pageNum + 1
    const last = Array.isArray(data) || !list.length || !(data.hasNextPage ?? data.nextPage)
    state.value = !rows.value.length ? 'empty' : last ? 'end' : 'more'
  }

  /** Starts again from the first page; the rows stay until the new ones are there, unless `clear` is given. */
  async function reload({ clear = false } = {}) {
    next = 1
    if (clear) rows.value = []
    if (!rows.value.length) state.value = 'loading'
    await load(++run)
  }

  /** The next page, when there is one and none is on its way; after a failure the same page again. */
  async function loadMore() {
    if (busy.value || state.value === 'end' || state.value === 'empty') return
    await load(run)
  }

  /** Changes one row in place, or removes it when `change` gives nothing. */
  function update(id: unknown, change: (row: T) => T | undefined) {
    rows.value = rows.value.flatMap((row) => (key(row) === id ? (change(row) ?? []) : row))
    if (!rows.value.length && state.value === 'end') state.value = 'empty'
  }

  return { rows, total, state, busy, reload, loadMore, update }
}

export type PagedList<T extends object> = ReturnType<typeof usePagedList<T>>
