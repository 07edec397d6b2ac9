import { ref } from 'vue'

/** Wraps an async action so that further calls are ignored until it has finished; `busy` is true meanwhile. */
export function useAction<A extends unknown[]>(work: (...given: A) => unknown) {
  const busy = ref(false)
  async function run(...given: A) {
    if (busy.value) return
    busy.value = true
    try {
      await work(...given)
    } finally {
      busy.value = false
    }
  }
  return Object.assign(run, { busy })
}
