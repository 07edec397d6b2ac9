import { shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { time } from '@/foundation/format/dates'
import { get, type Rows } from '@/foundation/request'
import { getStorage, setStorage } from '@/phone/storage'
import { rowsOf } from '@/foundation/request/rowsOf'
import { tickerOrder, type ActivityInfo } from './activityInfo'

/** What others have shared, borrowed and returned: one list a day, which keeps its order. */
export function useActivityInfo() {
  const activityInfo = shallowRef<ActivityInfo[]>([])
  const newest = latest()

  async function createbegin() {
    const today = time('', 'day')
    const known = getStorage('today')
    const stored = getStorage('activityInfo')
    if (known !== undefined && (!known || known === today) && Array.isArray(stored) && stored.length) {
      activityInfo.value = stored
      return
    }
    const list = rowsOf(await newest(get<Rows<ActivityInfo>>('/client/activityInfo/query')))
    if (!list) return
    activityInfo.value = tickerOrder(list)
    setStorage('activityInfo', activityInfo.value)
    setStorage('today', today)
  }

  return { activityInfo, createbegin }
}
