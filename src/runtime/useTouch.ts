import { onMounted, watchEffect, type Ref } from 'vue'

interface TouchWork {
  start: (event: TouchEvent) => void
  /** May call `preventDefault` to keep the browser from scrolling. */
  move: (event: TouchEvent) => void
  /** The finger left the screen, or the system took the gesture over (`touchcancel`). */
  end: (event: TouchEvent) => void
}

/**
 * Tracks touches on an element while enabled. Non-passive listeners delay scrolling when the main thread is busy, so
 * attach them only where a gesture can start.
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
