import { onBeforeUnmount, ref } from 'vue'
import { asker, goOnFor } from '@/runtime/asker'

/** Debounce: runs `work` once, `milliseconds` after the last call. `drop` and unmounting cancel it. */
export function useLastTap(milliseconds: number, work: () => unknown) {
  const waiting = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  function drop() {
    clearTimeout(timer)
    waiting.value = false
  }

  function tap() {
    drop()
    waiting.value = true
    const own = asker()
    timer = setTimeout(() => {
      waiting.value = false
      goOnFor(own)
      void work()
    }, milliseconds)
  }

  onBeforeUnmount(drop)
  return Object.assign(tap, { waiting, drop })
}
