import { computed, watch } from 'vue'
import { useNow } from '@/foundation/async/useNow'
import { momentOf, type DateText } from '@/foundation/format/dates'
import { selfTakeBufferDay } from '../shared/bookShare'

/** A timestamp some days after a date; NaN without the date. */
export const daysAfter = (date: DateText, days: number) => momentOf(date) + days * 86_400_000

/**
 * The time left until a deadline (see `daysAfter`; NaN for none), as a text. `passed` runs once when it runs out while
 * the page is open, and never for a deadline that had passed before.
 */
export function useDeadline(deadline: () => number, passed: () => unknown) {
  const now = useNow()

  const end = computed(deadline)
  watch(end, () => (now.value = Date.now()), { flush: 'sync' })
  watch([end, () => end.value > now.value], ([endNow, runs], [endBefore, ran]) => {
    if (ran && !runs && endNow === endBefore) void passed()
  })

  return computed(() => selfTakeBufferDay(end.value - now.value))
}
