import { ref } from 'vue'
import { onPageScroll, usePage } from '@/runtime/pages'

/** True while the page is scrolled away from its top. */
export function useScrolled() {
  const page = usePage()
  const scrolled = ref(false)
  const look = (scrollTop = 0) => (scrolled.value = scrollTop > 12)
  // Asked while the page is put together, its place would make the browser lay out everything early.
  requestAnimationFrame(() => look(page.scroller?.scrollTop))
  onPageScroll(({ scrollTop }) => look(scrollTop))
  return scrolled
}
