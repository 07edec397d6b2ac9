import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { findPosition, takeStoredRegion, type RetryKey } from '@/foundation/place/locationGate'
import type { BookWarehouse } from '@/foundation/records/bookWarehouse'
import { joinedPavilions, lastPosition } from '@/foundation/records/pavilions'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import type { TitleRow } from '@/shell/titleCard/titleRow'

export interface UsedShelf {
  pavilion: BookWarehouse
  /** Its first used titles, and how many it has. */
  tushu: TitleRow[]
  tushutotal: number
}

async function shelfOf(pavilion: BookWarehouse): Promise<UsedShelf | undefined> {
  const asked = { pageNum: 1, pageSize: 5, type: 6, stock: 1, warehouseCode: pavilion.warehouseCode }
  const reply = await getData<Rows<TitleRow>>('/client/bookCategoryQuery/query', asked)
  if (!success(reply)) return undefined
  return { pavilion, tushu: rowsIn(reply.data), tushutotal: Number(reply.data?.total) || 0 }
}

/** The joined pavilions, then the nearest ones, as far as they sell used copies. */
async function findShelves() {
  const [joined, nearest] = await Promise.all([
    store.loginStatus ? joinedPavilions('wutip') : undefined,
    getData<BookWarehouse[]>(
      '/client/bookWarehouse/queryAllDistanceWithOutPage',
      { ...lastPosition(), limit: 5 },
      'organizeNo',
    ),
  ])
  if (!success(nearest)) return 'failed'
  const pavilions = [...(success(joined) ? rowsIn(joined.data) : []), ...rowsIn(nearest.data).slice(0, 5)]
  const byCode = new Map(pavilions.map((pavilion) => [pavilion.warehouseCode, pavilion]))
  const counted = await Promise.all([...byCode.values()].map(shelfOf))
  const shelves = counted.flatMap((shelf) => (shelf?.tushutotal ? shelf : []))
  return !shelves.length && counted.includes(undefined) ? 'failed' : shelves
}

export function useUsedPavilions() {
  /** There is a position to search around. */
  const kaiqi = ref(false)
  const shugeList = shallowRef<UsedShelf[]>([])
  const state = ref<'loading' | 'shown' | 'failed' | 'noPlace'>('loading')
  const newest = latest()

  async function load() {
    if (!shugeList.value.length) state.value = 'loading'
    const found = await newest(findShelves())
    if (!found) return
    shugeList.value = found === 'failed' ? [] : found
    state.value = found === 'failed' ? 'failed' : 'shown'
  }

  async function locate(retry: RetryKey) {
    const position = await findPosition(retry)
    if (position?.latitude === undefined) return position && showToast('未获取到您的位置')
    kaiqi.value = true
    await load()
  }

  function begin() {
    if (!takeStoredRegion()) {
      state.value = 'noPlace'
      return locate('xitondinwei')
    }
    kaiqi.value = !!getStorage('userPosition')
    return load()
  }

  return { kaiqi, shugeList, state, begin, load, locate }
}
