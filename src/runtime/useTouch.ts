import { onMounted, watchEffect, type Ref } from 'vue'

export interface TouchWork {
  start: (event: TouchEvent) => void
  /** May call `preventDefault` to keep the browser from scrolling. */
  move: (event: TouchEvent) => void
  /** The finger left the screen, or the system took the gesture over (`touchcancel`). */
  end: (event: TouchEvent) => void
}

/**
 * Follows a finger on an element while it is wanted there. A browser that may be kept from scrolling asks before it
 * scrolls, and waits while the page is busy: so listen only where a gesture can begin.
 */
export function useTouch(
  place: Ref<HTMLElement | null>,
  isWanted: () => boolean,
  { start, move, end }: TouchWork,
) {
  const events = [
    ['touchstart', start],
    ['touchmove', move],
    ['touchend', end],
    ['touchcancel', end],
  ] as const
  onMounted(() =>
    watchEffect((onCleanup) => {
      const element = place.value
      if (!element || !isWanted()) return
      for (const [name, work] of events)
        element.addEventListener(name, work, { passive: name !== 'touchmove' })
      onCleanup(() => {
        for (const [name, work] of events) element.removeEventListener(name, work)
      })
    }),
  )
}
