import { computed, ref } from 'vue'
import { latest } from '@/foundation/async/latest'

/** A price that is asked again with every choice: only the newest answer counts. */
export function usePrice() {
  const newest = latest()
  const open = ref(0)
  async function ask<T>(answer: Promise<T>) {
    open.value++
    try {
      return await newest(answer)
    } finally {
      open.value--
    }
  }
  return { ask, asking: computed(() => open.value > 0) }
}
