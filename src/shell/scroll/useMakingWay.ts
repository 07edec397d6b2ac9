import { ref } from 'vue'
import { onPageScroll } from '@/runtime/pages'

/** Whether a floating button makes way for what lies below it: it does while the reader scrolls down. */
export function useMakingWay() {
  const away = ref(false)
  let last = 0
  onPageScroll(({ scrollTop }) => {
    if (Math.abs(scrollTop - last) < 8) return
    away.value = scrollTop > Math.max(0, last)
    last = scrollTop
  })
  return away
}
