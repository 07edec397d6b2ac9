import { onScopeDispose, readonly, ref, watch } from 'vue'

const inFront = ref(true)

/** Whether the app is what the user looks at. */
export const appInFront = readonly(inFront)

export function setAppInFront(value: boolean) {
  inFront.value = value
}

function when(wanted: boolean, work: () => void) {
  const stop = watch(inFront, (value) => value === wanted && work(), { flush: 'sync' })
  onScopeDispose(stop, true)
  return stop
}

/** The app came back to the front. */
export const onAppShow = (work: () => void) => when(true, work)

/** The app went to the back: the last moment to save something. */
export const onAppHide = (work: () => void) => when(false, work)
