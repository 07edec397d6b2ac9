import { reactive, watch, type Ref } from 'vue'
import { getData, success, type Rows } from '@/foundation/request'
import { onUnload } from '@/runtime/pages'
import type { PostSource } from '../../shared/postRows'

export const countedLabel = (title: string, count = 0) => (count > 0 ? `${title}(${count})` : title)

/** The numbers on a page's tabs. Those of `others` are asked for after each page of the list, so that it comes first. */
export function usePostCounts(loading: Ref<boolean>, others: () => PostSource<string>[]) {
  const counts = reactive<Record<string, number>>({})
  let timer: ReturnType<typeof setTimeout> | undefined

  function count(sources: PostSource<string>[]) {
    for (const { type, path, fields } of sources)
      void getData<Rows<unknown>>(path, { pageNum: 1, pageSize: 12, ...fields }).then((reply) => {
        if (success(reply)) counts[type] = Number(reply.data?.total) || 0
      })
  }

  // On a change of tab during a load, `loading` stays true.
  const kinds = () =>
    others()
      .map(({ type }) => type)
      .join()
  watch([loading, kinds], ([started]) => {
    if (!started) return
    clearTimeout(timer)
    timer = setTimeout(() => count(others()), 500)
  })
  onUnload(() => clearTimeout(timer))

  return { counts, count }
}
