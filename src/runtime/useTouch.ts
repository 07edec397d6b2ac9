import { onBeforeUnmount, onMounted, type Ref } from 'vue'

export interface TouchWork {
  start: (event: TouchEvent) => void
  /** May call `preventDefault` to keep the browser from scrolling. */
  move: (event: TouchEvent) => void
  /** The finger left the screen, or the system took the gesture over (`touchcancel`). */
  end: (event: TouchEvent) => void
}

/** Follows a finger on an element for as long as the component lives. */
export function useTouch(place: Ref<HTMLElement | null>, { start, move, end }: TouchWork) {
  const events = [
    ['touchstart', start],
    ['touchmove', move],
    ['touchend', end],
    ['touchcancel', end],
  ] as const
  let element: HTMLElement | null = null
  onMounted(() => {
    element = place.value
    for (const [name, work] of events)
      element?.addEventListener(name, work, { passive: name !== 'touchmove' })
  })
  onBeforeUnmount(() => {
    for (const [name, work] of events) element?.removeEventListener(name, work)
  })
}
