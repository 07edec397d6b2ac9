import { ref, shallowRef } from 'vue'
import { showModal, showToast, type ModalOptions } from '@/runtime/overlays'
import { onUnload } from '@/runtime/pages'
import { pickupDistanceKm, positionOf, type Coordinates, type Point } from '@/foundation/place/distance'
import { studyPlatform } from '../../common/studyPlatform'

interface Options {
  /** The question that leads to the app's settings when the permission is missing. */
  dialog: ModalOptions
  /** After the settings a failure is not reported again. */
  quietRetry?: boolean
  /** Runs after each attempt, with the position when there is one. */
  settled?: (position?: Point) => unknown
}

/** The buyer's position, for the distance to a study. "failed" means allowed, but the phone couldn't tell. */
export function usePickupDistance({ dialog, quietRetry, settled }: Options) {
  const state = ref<'unknown' | 'locating' | 'denied' | 'failed' | 'located'>('unknown')
  const position = shallowRef<Point>()
  let request = 0

  async function attempt(isAsked: boolean): Promise<void> {
    if (state.value === 'locating') return
    const own = ++request
    state.value = 'locating'
    const mayTry = isAsked || (await studyPlatform.getLocationSetting())
    if (own !== request) return
    const answer = mayTry ? await studyPlatform.getLocation() : undefined
    const found = positionOf(answer?.value)
    const isAllowed = !!found || (mayTry && (await studyPlatform.getLocationSetting()))
    if (own !== request) return
    position.value = found
    state.value = found ? 'located' : isAllowed ? 'failed' : 'denied'
    void settled?.(found)

    if (found || !isAsked || answer?.failure === 'settingsOffered') return
    if (isAllowed) return showToast('定位失败，请开启系统定位后重试')
    if (!(await showModal(dialog)) || own !== request) return
    if ((await studyPlatform.openLocationSetting()) && own === request) await attempt(!quietRetry)
  }

  function stop() {
    request++
    state.value = 'unknown'
    position.value = undefined
  }
  onUnload(stop)

  return {
    state,
    position,
    /** Locates only where that is allowed already, and asks nothing. */
    check: () => attempt(false),
    /** On a tap: asks for the permission, and says why it didn't work. */
    locate: () => attempt(true),
    stop,
    /** Kilometres; null without both positions. */
    distanceTo: (place?: Coordinates | null) => pickupDistanceKm(position.value, place),
  }
}
