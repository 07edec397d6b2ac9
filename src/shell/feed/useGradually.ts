import { onBeforeUnmount, shallowRef, watch } from 'vue'

/**
 * Follows a changing choice of things to draw. What cannot wait comes at once, all else one by one with the frames,
 * so that scrolling never has to wait for many.
 */
export function useGradually<T, K>(
  wanted: () => readonly T[],
  key: (thing: T) => K,
  urgent: (thing: T) => boolean,
) {
  const drawn = shallowRef<readonly T[]>([])
  let frame = 0

  function next() {
    cancelAnimationFrame(frame)
    const known = new Set(drawn.value.map(key))
    let room = 1
    drawn.value = wanted().filter((thing) => known.has(key(thing)) || urgent(thing) || room-- > 0)
    if (drawn.value.length < wanted().length) frame = requestAnimationFrame(next)
  }
  watch(wanted, next, { immediate: true })
  onBeforeUnmount(() => cancelAnimationFrame(frame))
  return drawn
}
