import { ref, shallowRef } from 'vue'
import { lastPosition } from '@/foundation/records/pavilions'
import { latest } from '@/foundation/async/latest'
import { findPosition } from '@/foundation/place/locationGate'
import type { Position } from '@/foundation/place/region'
import { getData, success } from '@/foundation/request'
import { zhekou } from '@/foundation/request/parameters'
import { placed, type PavilionStockRow } from '@/foundation/records/bookItem'
import { showToast } from '@/runtime/overlays'

/** For what copies are looked for, as `secondType` says it to the server. */
export const secondTypes = { borrow: 1, buy: 2 } as const
export type SecondType = (typeof secondTypes)[keyof typeof secondTypes]

export interface StockQuery {
  categoryId: string
  /** One pavilion instead of all those of the region. */
  warehouseCode?: string
  /** All copies without it. */
  secondType?: SecondType
}

/** The pavilions that have a title, nearest first; null after a failure, which has been toasted. */
export async function queryItemByWarehouse(
  { categoryId, warehouseCode = '', secondType }: StockQuery,
  { latitude = '', longitude = '' }: Partial<Position> = lastPosition(),
): Promise<PavilionStockRow[] | null> {
  // Each try asks for the discounts too: what a used copy costs depends on them.
  if (secondType === secondTypes.buy) void zhekou()
  const where = { warehouseCode, latitude, longitude }
  const fields = { categoryId, ...where, secondHandFineness: '', secondType }
  const reply = await getData<PavilionStockRow[]>('/client/bookItem/queryItemByWarehouse', fields)
  if (!success(reply)) return null
  // Without its code or id a pavilion or copy can't be ordered.
  return (reply.data ?? [])
    .filter((row) => row.warehouseCode)
    .map((row) => ({
      ...row,
      bookItemCategoryList: (row.bookItemCategoryList ?? []).filter(({ id }) => id).map(placed),
    }))
}

/** The pavilions among which a reader looks for a title. `pavilionList` shows them. */
export function usePavilionStock() {
  const rows = shallowRef<PavilionStockRow[]>([])
  const state = ref<'loading' | 'done' | 'failed'>('loading')
  /** Without a position the rows come without a distance, in any order. */
  const isLocated = ref(true)
  const newest = latest()
  let asked: Parameters<typeof queryItemByWarehouse> | undefined

  /** Without arguments it repeats the last query. The rows stay while it loads, unless the query has changed. */
  async function load(query = asked?.[0], position = asked?.[1]) {
    if (!query) return
    if (JSON.stringify(query) !== JSON.stringify(asked?.[0])) rows.value = []
    asked = [query, position]
    isLocated.value = !!(position ?? lastPosition()).latitude
    state.value = 'loading'
    const answer = await newest(queryItemByWarehouse(...asked))
    if (answer === undefined) return
    if (answer) rows.value = answer
    state.value = answer ? 'done' : 'failed'
  }

  async function locate() {
    const position = await findPosition('xitondinweifind')
    if (position?.latitude) await load(undefined, position)
    else if (position) showToast('未获取到位置信息，请稍后重试')
  }

  return { rows, state, isLocated, load, locate }
}

export type PavilionStock = ReturnType<typeof usePavilionStock>
