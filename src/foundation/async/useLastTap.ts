import { onBeforeUnmount, ref } from 'vue'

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
    timer = setTimeout(() => {
      waiting.value = false
      void work()
    }, milliseconds)
  }

  onBeforeUnmount(drop)
  return Object.assign(tap, { waiting, drop })
}
