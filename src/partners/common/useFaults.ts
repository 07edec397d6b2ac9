import { computed, nextTick, ref } from 'vue'
import { showToast } from '@/runtime/overlays'
import { usePage } from '@/runtime/pages'

export interface Fault {
  field: string
  /** Stands at the field. */
  text: string
  /** Where the toast says something else. */
  toast?: string
  duration?: number
}

/** The faults of those tests that fail, in their order. */
export const failing = (...tests: [fails: unknown, field: string, text: string][]): Fault[] =>
  tests.filter(([fails]) => fails).map(([, field, text]) => ({ field, text }))

/** A form's faults: hidden until the first try, then shown at their fields until they are mended. */
export function useFaults(find: () => Fault[], duration?: number) {
  const page = usePage()
  const tried = ref(false)
  const shown = computed(() => (tried.value ? find() : []))

  /** Toasts the first fault and brings the topmost into view. */
  function passes() {
    const [first] = find()
    tried.value = !!first
    if (!first) return true
    showToast(first.toast ?? first.text, { duration: first.duration ?? duration })
    void nextTick(() =>
      page.scroller?.querySelector('[data-fault]')?.scrollIntoView({ behavior: 'smooth', block: 'center' }),
    )
    return false
  }

  return { passes, faultAt: (field: string) => shown.value.find((fault) => fault.field === field)?.text }
}
