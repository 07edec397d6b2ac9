const longestGap = 350
const reach = 24

interface Tap {
  at: number
  x: number
  y: number
  control: Element
}

const controlOf = (target: Element) =>
  target.closest('button, a, label, input, textarea, [role], .tap') ?? target

/** How far the animations' clock is ahead of the real one: only in the browser tests, which speed it up. */
const ahead = () => Math.max(0, Number(document.timeline.currentTime) - performance.now())

/** When the finger touched the screen. A busy phone may handle the tap much later. */
const timeOf = (tap: Event) => tap.timeStamp + ahead()

/**
 * The second half of a double tap counts only for the control that the first one touched. By then a sheet may have
 * closed or another page may have come, and the tap would press whatever lies there.
 */
export function ignoreStrayTaps() {
  let last: Tap | undefined
  let pressed = false
  addEventListener('pointerdown', () => (pressed = true), { capture: true, passive: true })
  addEventListener(
    'click',
    (event) => {
      // Keys click too, and a label passes its click on to its field.
      if (!pressed) return
      pressed = false
      const { clientX: x, clientY: y } = event
      const tap = { at: timeOf(event), x, y, control: controlOf(event.target as Element) }
      const isSecond = last && tap.at - last.at < longestGap && Math.hypot(x - last.x, y - last.y) < reach
      if (isSecond && tap.control !== last!.control) {
        event.stopImmediatePropagation()
        event.preventDefault()
      } else last = tap
    },
    { capture: true },
  )
}
