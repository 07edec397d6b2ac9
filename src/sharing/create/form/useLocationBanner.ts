import { ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { gotoAppPermissionSetting } from '@/foundation/device/permission'
import { getlocationfind } from '@/foundation/place/location'
import { locationSwitchedOn } from '@/foundation/place/locationGate'
import { isPosition, NO_PERMISSION } from '@/phone/position'

/** Asks for the position, with a banner for as long as the app isn't allowed to know it. */
export function useLocationBanner(onAllowed: () => unknown) {
  const banner = ref(false)

  async function locate() {
    // Delayed, so that a fast answer doesn't make the form jump.
    const late = setTimeout(() => (banner.value = true), 1000)
    const answer = await getlocationfind()
    clearTimeout(late)
    const refused = !isPosition(answer) && answer.code === NO_PERMISSION
    banner.value = refused
    if (refused) await gotoAppPermissionSetting()
    return !refused
  }

  const place = useAction(async () => {
    banner.value = false
    if (await locationSwitchedOn('xitondinwei')) await locate()
  })

  const opensetting = useAction(async () => {
    if ((await locationSwitchedOn('xitondinweifind')) && (await locate())) onAllowed()
  })

  return { banner, place, opensetting }
}
