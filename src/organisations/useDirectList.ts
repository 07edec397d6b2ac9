import { ref } from 'vue'
import { latest } from '@/foundation/async/latest'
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
  const newest = latest()

  async function askPage(pageNum: number, pageSize: number) {
    error.value = ''
    const answer = await newest(
      ask({ pageNum, pageSize }).then((data) => ({ resultCode: '000000', data }), messageOf),
    )
    if (typeof answer !== 'string') return answer
    error.value = answer
  }

  const list = usePagedList<T>(askPage, { pageSize: 20, ...options })

  function restart() {
    list.total.value = 0
    return list.reload({ clear: true })
  }

  return { ...list, error, restart }
}

export type DirectList<T extends object> = ReturnType<typeof useDirectList<T>>
