/**
 * Throttle: runs the action at once and ignores further calls for `pause` milliseconds. Each component makes its own:
 * `const $noMultipleClicks = noMultipleClicks()`. For an action that can be awaited, use `useAction` instead.
 */
export function noMultipleClicks(pause = 1500) {
  let free = true

  return (action: () => unknown) => {
    if (!free) return
    free = false
    setTimeout(() => (free = true), pause)
    void action()
  }
}
