import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'

/** One thing that a page reads, perhaps again and again. `read` gives nothing on a failure; the last value then stays. */
export function useRecord<T>(read: () => Promise<T | undefined>) {
  const record = shallowRef<T>()
  const failed = ref(false)
  const newest = latest()

  async function load() {
    failed.value = false
    const answer = await newest(read().then((value) => ({ value })))
    if (!answer) return
    failed.value = answer.value === undefined
    if (answer.value !== undefined) record.value = answer.value
  }

  return { record, failed, load }
}
