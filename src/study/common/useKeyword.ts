import { onScopeDispose, ref, watch } from 'vue'

const debounce = 300

/** A search field that searches while the user types. `repeat` searches again for an unchanged keyword. */
export function useKeyword(reload: () => unknown, { repeat = false } = {}) {
  const keyword = ref('')
  /** The trimmed keyword of the list that is shown. */
  const activeKeyword = ref('')
  let timer: ReturnType<typeof setTimeout> | undefined

  /** Makes the typed text the active keyword without reloading; true when that changed it. */
  function take() {
    clearTimeout(timer)
    const before = activeKeyword.value
    activeKeyword.value = keyword.value.trim()
    return activeKeyword.value !== before
  }

  function search() {
    if (take() || repeat) void reload()
  }

  function wait() {
    clearTimeout(timer)
    timer = setTimeout(search, debounce)
  }

  // Synchronous, so that a search right after a change also cancels that change's timer.
  watch(keyword, wait, { flush: 'sync' })
  onScopeDispose(() => clearTimeout(timer))

  return { keyword, activeKeyword, search, take }
}
