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

/** The browser tests speed this clock up together with the animations. */
const now = () => Number(document.timeline.currentTime)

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
      const tap = { at: now(), x, y, control: controlOf(event.target as Element) }
      const isSecond = last && tap.at - last.at < longestGap && Math.hypot(x - last.x, y - last.y) < reach
      if (isSecond && tap.control !== last!.control) {
        event.stopImmediatePropagation()
        event.preventDefault()
      } else last = tap
    },
    { capture: true },
  )
}
