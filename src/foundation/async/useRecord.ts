import { ref, shallowRef } from 'vue'
import { latest } from './latest'

/**
 * One thing that a page reads, perhaps again and again. `read` gives nothing on a failure; the last value then stays, and
 * `otherwise` stands for one that was never read.
 */
export function useRecord<T>(read: () => Promise<T | undefined>, otherwise?: T) {
  const record = shallowRef<T>()
  const failed = ref(false)
  /** True also before the first load. */
  const loading = ref(true)
  const newest = latest()

  /** Resolves with what was read, unless it failed or a newer load has begun. */
  async function load() {
    failed.value = false
    loading.value = true
    const answer = await newest(read().then((value) => ({ value })))
    if (!answer) return
    loading.value = false
    failed.value = answer.value === undefined
    if (answer.value !== undefined) record.value = answer.value
    else if (record.value === undefined) record.value = otherwise
    return answer.value
  }

  /** Forgets the record, and the load that is under way. */
  function reset() {
    newest.drop()
    record.value = undefined
    failed.value = loading.value = false
  }

  return { record, failed, loading, load, reset }
}
