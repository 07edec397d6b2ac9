import { onScopeDispose, readonly, ref, watch } from 'vue'

const inFront = ref(true)

/** Whether the app is in the foreground. */
export const appInFront = readonly(inFront)

export function setAppInFront(value: boolean) {
  inFront.value = value
}

function when(wanted: boolean, work: () => void) {
  const stop = watch(inFront, (value) => value === wanted && work(), { flush: 'sync' })
  onScopeDispose(stop, true)
  return stop
}

/** Runs when the app returns to the foreground. */
export const onAppShow = (work: () => void) => when(true, work)

/** Runs when the app goes to the background: the last chance to save state. */
export const onAppHide = (work: () => void) => when(false, work)
