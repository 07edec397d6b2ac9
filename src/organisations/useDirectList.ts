import { ref } from 'vue'
import { usePagedList, type PagedListOptions } from '@/foundation/async/usePagedList'
import type { Rows } from '@/foundation/request'
import { messageOf } from './directRequest'

interface Paging {
  pageNum: number
  pageSize: number
}

/** A paged list over `directRequest`, which keeps the message of its last failure. */
export function useDirectList<T extends object>(
  ask: (paging: Paging) => Promise<Rows<T> | T[] | undefined>,
  options?: PagedListOptions<T>,
) {
  const error = ref('')
  let last = 0

  async function askPage(pageNum: number, pageSize: number) {
    const own = ++last
    error.value = ''
    try {
      return { resultCode: '000000', data: await ask({ pageNum, pageSize }) }
    } catch (failure) {
      if (own === last) error.value = messageOf(failure)
    }
  }

  const list = usePagedList<T>(askPage, { pageSize: 20, ...options })

  function restart() {
    list.total.value = 0
    return list.reload({ clear: true })
  }

  return { ...list, error, restart }
}

export type DirectList<T extends object> = ReturnType<typeof useDirectList<T>>
