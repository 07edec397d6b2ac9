import { onBeforeUnmount, onMounted, shallowRef, type Ref } from 'vue'
import { scrollerOf } from './near'

/** How far beyond the screen things are drawn, and how far it scrolls before they are chosen anew, in pixels. */
const margin = 800
const step = 200

/** The part of an element that is on the screen or near it, measured from the element's top. */
export interface VisibleRange {
  top: number
  bottom: number
}

/** Follows the scrolling of whatever scrolls the element. `measure` looks at once, after a change of what is above. */
export function useVisibleRange(place: Ref<HTMLElement | null>) {
  const range = shallowRef<VisibleRange>({ top: 0, bottom: 2 * margin })
  let scroller: HTMLElement | null = null
  let frame = 0

  function measure() {
    frame = 0
    if (!scroller?.clientHeight || !place.value?.getClientRects().length) return
    const offset = scroller.getBoundingClientRect().top - place.value.getBoundingClientRect().top
    const top = Math.floor((offset - margin) / step) * step
    const bottom = Math.ceil((offset + scroller.clientHeight + margin) / step) * step
    if (top !== range.value.top || bottom !== range.value.bottom) range.value = { top, bottom }
  }
  const later = () => (frame ||= requestAnimationFrame(measure))

  const resized = new ResizeObserver(later)
  onMounted(() => {
    scroller = scrollerOf(place.value!)
    // What is drawn changes with every look; the browser must not take a part of it for the reader's place.
    if (scroller) scroller.style.overflowAnchor = 'none'
    scroller?.addEventListener('scroll', later, { passive: true })
    if (scroller) resized.observe(scroller)
    // A list that was hidden behind a tab looks again when it is there.
    resized.observe(place.value!)
    measure()
  })
  onBeforeUnmount(() => {
    scroller?.removeEventListener('scroll', later)
    resized.disconnect()
    cancelAnimationFrame(frame)
  })
  return { range, measure, scroller: () => scroller }
}
