import { ref } from 'vue'
import { beginAction } from '@/runtime/asker'

/**
 * Wraps an async action so that further calls are ignored until it has finished; `busy` is true meanwhile. Somebody waits
 * for it: what it asks leads to the login when that is needed.
 */
export function useAction<A extends unknown[]>(work: (...given: A) => unknown) {
  const busy = ref(false)
  async function run(...given: A) {
    if (busy.value) return
    busy.value = true
    const end = beginAction()
    try {
      await work(...given)
    } finally {
      end()
      busy.value = false
    }
  }
  return Object.assign(run, { busy })
}
