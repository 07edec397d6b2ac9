import { onBeforeUnmount, onMounted, ref } from 'vue'
import { onPageScroll } from '@/runtime/pages'

const touches = ['pointerdown', 'touchmove', 'wheel']

/**
 * Whether a floating button makes way for what lies below it: it does while the reader scrolls down. Where a tap makes
 * the page scroll, to a row of tabs say, it stays.
 */
export function useMakingWay() {
  const away = ref(false)
  let last = 0
  let byReader = false
  const follow = ({ type }: Event) => void (byReader = type !== 'pointerdown')
  onMounted(() => touches.forEach((touch) => document.addEventListener(touch, follow, { passive: true })))
  onBeforeUnmount(() => touches.forEach((touch) => document.removeEventListener(touch, follow)))

  onPageScroll(({ scrollTop }) => {
    if (Math.abs(scrollTop - last) < 8) return
    away.value = byReader && scrollTop > Math.max(0, last)
    last = scrollTop
  })
  return away
}
