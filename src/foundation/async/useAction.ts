import { ref } from 'vue'

/** An action that costs or creates something: further taps are ignored until it has been answered. */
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
