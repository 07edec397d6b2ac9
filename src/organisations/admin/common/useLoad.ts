import { computed, proxyRefs } from 'vue'
import { useRecord } from '@/foundation/async/useRecord'
import { messageOf } from '../../directRequest'

/** `useRecord` for a read that rejects: the message of a failure takes the place of the data. */
export function useLoad<T>(read: () => Promise<T>, loaded?: (data: T) => unknown) {
  const { record, loading, load, reset } = useRecord<{ data: T } | { data?: undefined; error: string }>(() =>
    read().then(
      (data) => ({ data }),
      (error: unknown) => ({ error: messageOf(error) }),
    ),
  )

  return proxyRefs({
    data: computed(() => record.value?.data),
    error: computed(() =>
      !loading.value && record.value && 'error' in record.value ? record.value.error : '',
    ),
    loading,
    reset,
    /** True when this load has brought the data. */
    load: async () => {
      const outcome = await load()
      if (!outcome || 'error' in outcome) return false
      loaded?.(outcome.data)
      return true
    },
  })
}
