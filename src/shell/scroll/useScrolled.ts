import { ref } from 'vue'
import { onPageScroll, usePage } from '@/runtime/pages'

/** True while the page is scrolled away from its top. */
export function useScrolled() {
  const isDown = (scrollTop = 0) => scrollTop > 12
  const scrolled = ref(isDown(usePage().scroller?.scrollTop))
  onPageScroll(({ scrollTop }) => (scrolled.value = isDown(scrollTop)))
  return scrolled
}
