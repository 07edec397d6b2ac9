import { computed, ref, watch } from 'vue'
import { momentOf, timezhuan, type DateText } from '@/foundation/format/dates'
import { every, onShow } from '@/runtime/pages'

const day = 86_400_000

/** A timestamp some days after a date; NaN without the date. */
export const daysAfter = (date: DateText, days: number) => momentOf(date) + days * day

/** Whole days while at least one is left, then a clock; empty when no time is left. */
export function timeLeftText(milliseconds: number) {
  if (!(milliseconds > 0)) return ''
  const days = Math.floor(milliseconds / day)
  return days ? `${days}天` : timezhuan(Math.floor(milliseconds / 1000)).join(':')
}

/**
 * The time left until a deadline (see `daysAfter`; NaN for none), as a text. `passed` runs once when it runs out while
 * the page is open, and never for a deadline that had passed before.
 */
export function useDeadline(deadline: () => number, passed: () => unknown) {
  const now = ref(Date.now())
  const tick = () => (now.value = Date.now())
  every(1000, tick)
  onShow(tick)

  const end = computed(deadline)
  watch(end, tick, { flush: 'sync' })
  watch([end, () => end.value > now.value], ([endNow, runs], [endBefore, ran]) => {
    if (ran && !runs && endNow === endBefore) void passed()
  })

  return computed(() => timeLeftText(end.value - now.value))
}
