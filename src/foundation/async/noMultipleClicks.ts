const pause = 1500

/**
 * A guard against double taps: it runs an action and then drops every further tap for a while. A component makes
 * one for itself: `const $noMultipleClicks = noMultipleClicks()`.
 */
export function noMultipleClicks() {
  let free = true

  function guard(action: () => unknown, argument?: '', delay?: number): void
  function guard<T>(action: (argument: T) => unknown, argument: T, delay?: number): void
  function guard(action: (argument?: unknown) => unknown, argument?: unknown, delay?: number) {
    if (!free) return
    free = false
    setTimeout(() => (free = true), delay || pause)
    if (argument === '') action()
    else action(argument)
  }
  return guard
}
