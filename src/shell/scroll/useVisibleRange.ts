import { onBeforeUnmount, onMounted, shallowRef, type Ref } from 'vue'
import { scrollerOf } from './near'

/** Overscan, and the scroll distance after which the range is updated, in pixels. */
export const margin = 800
const step = 200

/** The part of an element that is on the screen or near it, measured from the element's top. */
interface VisibleRange {
  top: number
  bottom: number
}

/** Tracks an element's visible range within its scroller. Call `measure` after the layout above it has changed. */
export function useVisibleRange(place: Ref<HTMLElement | null>) {
  const range = shallowRef<VisibleRange>({ top: 0, bottom: 2 * margin })
  let scroller: HTMLElement | null = null
  let frame = 0
  let measuredAt = 0

  function measure() {
    frame = 0
    if (!scroller) follow()
    if (!scroller?.clientHeight || !place.value?.getClientRects().length) return
    measuredAt = scroller.scrollTop
    const offset = scroller.getBoundingClientRect().top - place.value.getBoundingClientRect().top
    const top = Math.floor((offset - margin) / step) * step
    const bottom = Math.ceil((offset + scroller.clientHeight + margin) / step) * step
    if (top !== range.value.top || bottom !== range.value.bottom) range.value = { top, bottom }
  }
  const later = () => (frame ||= requestAnimationFrame(measure))
  // Measuring is too costly for every frame.
  const onScroll = () => Math.abs(scroller!.scrollTop - measuredAt) >= step / 2 && later()

  const resized = new ResizeObserver(later)

  /** A list that mounts in a tab which the reader has already left has no scroller until the tab is back. */
  function follow() {
    scroller = place.value && scrollerOf(place.value)
    if (!scroller) return
    // Rows come and go while scrolling, so the browser must not anchor the scroll position to one of them.
    scroller.style.overflowAnchor = 'none'
    scroller.addEventListener('scroll', onScroll, { passive: true })
    resized.observe(scroller)
    // A block above the list may shrink and bring it into view without any scrolling.
    for (const block of scroller.children) if (block.contains(place.value)) resized.observe(block)
  }

  onMounted(() => {
    // Tells of the first size, after the page has been laid out, and of a list in a hidden tab that becomes visible.
    resized.observe(place.value!)
  })
  onBeforeUnmount(() => {
    scroller?.removeEventListener('scroll', onScroll)
    resized.disconnect()
    cancelAnimationFrame(frame)
  })
  return { range, measure, scroller: () => scroller }
}
