import { computed, ref } from 'vue'
import { showAuthTipModal } from '@/foundation/device/authorize'
import { getlocation, hasFoundRegion } from '@/foundation/place/location'
import {
  androidAnswers,
  checkSystemEnableLocation,
  gotoAppPermissionSetting,
  judgeIosPermission,
  requestAndroidPermission,
  systemEnableLocation,
} from '@/foundation/device/permission'
import { useAction } from '@/foundation/async/useAction'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { onLoad, onShow, onUnload, topPage, usePage } from '@/runtime/pages'

const permission = 'android.permission.ACCESS_FINE_LOCATION'

/** Where the user was sent: to switch location on, or to the app's own permissions. */
const awayKey = 'xitoNeidinwei'
const away = { toSwitch: 1, toPermissions: '2' } as const

/** What is known of the phone's position; `declined`: the user would not switch it on. */
const states = {
  usable: '1',
  forbidden: '-1',
  switchedOff: '2',
  refusedForGood: '3',
  declined: 'false',
} as const
type LocationState = (typeof states)[keyof typeof states]

/** Lets the phone's position decide the region; `leave` follows, whether one was found or not. */
export function useRelocation(leave: () => unknown) {
  const page = usePage()
  const hasBack = ref<LocationState>(states.usable)
  const located = computed(() => hasBack.value === states.usable)

  async function locate() {
    hasBack.value = states.usable
    showLoading('重新获取定位中...')
    const result = await getlocation()
    // Don't navigate if the user has left this page meanwhile.
    if (topPage() !== page) return
    hideLoading()
    if (!hasFoundRegion(result)) showToast('未获取到您的位置')
    await leave()
  }

  /** True when location is switched on; else the user is asked to do that. */
  async function switchedOn() {
    if (await checkSystemEnableLocation()) return true
    setStorage(awayKey, away.toSwitch)
    await systemEnableLocation()
    return false
  }

  async function askPermission() {
    if (!(await judgeIosPermission('location'))) {
      hasBack.value = states.forbidden
      setStorage(awayKey, away.toPermissions)
      return systemEnableLocation()
    }
    if (!(await showAuthTipModal(permission))) return
    const answer = await requestAndroidPermission(permission)
    if (answer === androidAnswers.granted) {
      if (await switchedOn()) await locate()
    } else if (answer === androidAnswers.refusedForGood) {
      hasBack.value = states.refusedForGood
      showToast('被永久拒绝权限，需手动重启app')
    } else {
      hasBack.value = states.forbidden
      removeStorage(awayKey)
    }
  }

  const relocate = useAction(async () => {
    if (hasBack.value === states.usable) return locate()
    if (hasBack.value === states.forbidden) {
      if (getStorage(awayKey) === away.toPermissions) return askPermission()
      setStorage(awayKey, away.toPermissions)
      return gotoAppPermissionSetting()
    }
    if (hasBack.value !== states.switchedOff || (await switchedOn())) showToast('未获取到您的位置')
  })

  onLoad<{ hasBack: LocationState }>(({ hasBack: met }) => {
    if (met === undefined) return
    hasBack.value = met
    removeStorage(awayKey)
    if (met === states.switchedOff) void switchedOn()
  })

  onShow(async () => {
    if (getStorage(awayKey) !== away.toSwitch) return
    removeStorage(awayKey)
    if (await checkSystemEnableLocation()) await locate()
    else hasBack.value = states.forbidden
  })

  onUnload(() => {
    hideLoading()
    // The flag must not trigger locating on a later visit.
    if (getStorage(awayKey) === away.toSwitch) removeStorage(awayKey)
  })

  return { located, relocate }
}
