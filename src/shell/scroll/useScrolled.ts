import { ref } from 'vue'
import { onPageScroll, usePage } from '@/runtime/pages'

/** True once the page has left its top: text would run through what is clear and stays on the screen. */
export function useScrolled() {
  const isDown = (scrollTop = 0) => scrollTop > 12
  const scrolled = ref(isDown(usePage().scroller?.scrollTop))
  onPageScroll(({ scrollTop }) => (scrolled.value = isDown(scrollTop)))
  return scrolled
}
