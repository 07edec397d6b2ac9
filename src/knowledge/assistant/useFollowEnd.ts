/*
 * Scrolls the page to its end when the content or its parent changes size, as long as `following`
 * holds. Page scrolls and resizes both pass through `measure`, which settles `following` from the
 * position; `toEnd` turns it on again by force.
 */
import { nextTick, onBeforeUnmount, onMounted, ref, type Ref } from 'vue'
import { onPageScroll, usePage } from '@/runtime/pages'

const nearEnd = 24

/** Keeps the end of a growing page in view, until the reader scrolls up. */
export function useFollowEnd(content: Readonly<Ref<HTMLElement | null>>) {
  const page = usePage()
  const isFarFromEnd = ref(false)
  let following = true
  let lastTop = 0

  function measure() {
    if (!page.scroller || !page.visible) return
    const { scrollTop, scrollHeight, clientHeight } = page.scroller
    const below = scrollHeight - scrollTop - clientHeight
    // Growth raises `below` but doesn't lower `scrollTop`, so it takes a move upward, further than
    // 24 from the end, to stop the following.
    if (below <= nearEnd) following = true
    else if (scrollTop < lastTop) following = false
    lastTop = scrollTop
    isFarFromEnd.value = !following && below > clientHeight / 2
  }

  function follow() {
    measure()
    if (!following || !page.scroller || !page.visible) return
    page.scroller.scrollTop = page.scroller.scrollHeight
    lastTop = page.scroller.scrollTop
  }

  const resized = new ResizeObserver(follow)
  onMounted(() => [content.value!, content.value!.parentElement!].forEach((part) => resized.observe(part)))
  onBeforeUnmount(() => resized.disconnect())
  onPageScroll(measure)

  function toEnd(behavior: ScrollBehavior = 'instant') {
    following = true
    isFarFromEnd.value = false
    lastTop = page.scroller?.scrollTop ?? 0
    page.scroller?.scrollTo({ top: page.scroller.scrollHeight, behavior })
  }

  /** Runs a change that adds entries above, while those on the screen stay where they are. */
  async function keepPlace(change: () => void) {
    const { scroller } = page
    // The distance from the end survives an insertion above: 200 of 1000 gives 800, so after
    // growth to 1400 the page goes to 600.
    const fromEnd = scroller ? scroller.scrollHeight - scroller.scrollTop : 0
    change()
    await nextTick()
    if (scroller) scroller.scrollTop = scroller.scrollHeight - fromEnd
  }

  return { isFarFromEnd, toEnd, keepPlace }
}
