import { computed, ref } from 'vue'
import { showAuthTipModal } from '@/foundation/device/authorize'
import { getlocation } from '@/foundation/place/location'
import {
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

/** 1: the user was sent to switch location on, "2": to the app's own permissions. */
const awayKey = 'xitoNeidinwei'

/**
 * What is known of the phone's position: 1 nothing against it, -1 the app may not use it, 2 it is switched off,
 * 3 refused for good, "false" the user would not switch it on.
 */
type LocationState = '1' | '-1' | '2' | '3' | 'false'

/** Lets the phone's position decide the region; `leave` follows, whether one was found or not. */
export function useRelocation(leave: () => unknown) {
  const page = usePage()
  const hasBack = ref<LocationState>('1')
  const located = computed(() => hasBack.value === '1')

  async function locate() {
    hasBack.value = '1'
    showLoading('重新获取定位中...')
    const result = await getlocation()
    // Don't navigate if the user has left this page meanwhile.
    if (topPage() !== page) return
    hideLoading()
    if (result !== 1) showToast('未获取到您的位置')
    await leave()
  }

  /** True when location is switched on; else the user is asked to do that. */
  async function switchedOn() {
    if (await checkSystemEnableLocation()) return true
    setStorage(awayKey, 1)
    await systemEnableLocation()
    return false
  }

  async function askPermission() {
    if (!(await judgeIosPermission('location'))) {
      hasBack.value = '-1'
      setStorage(awayKey, '2')
      return systemEnableLocation()
    }
    if (!(await showAuthTipModal(permission))) return
    const answer = await requestAndroidPermission(permission)
    if (answer === 1) {
      if (await switchedOn()) await locate()
    } else if (answer === -1) {
      hasBack.value = '3'
      showToast('被永久拒绝权限，需手动重启app')
    } else {
      hasBack.value = '-1'
      removeStorage(awayKey)
    }
  }

  const relocate = useAction(async () => {
    if (hasBack.value === '1') return locate()
    if (hasBack.value === '-1') {
      if (getStorage(awayKey) === '2') return askPermission()
      setStorage(awayKey, '2')
      return gotoAppPermissionSetting()
    }
    if (hasBack.value !== '2' || (await switchedOn())) showToast('未获取到您的位置')
  })

  onLoad<{ hasBack: LocationState }>(({ hasBack: met }) => {
    if (met === undefined) return
    hasBack.value = met
    removeStorage(awayKey)
    if (met === '2') void switchedOn()
  })

  onShow(async () => {
    if (getStorage(awayKey) !== 1) return
    removeStorage(awayKey)
    if (await checkSystemEnableLocation()) await locate()
    else hasBack.value = '-1'
  })

  onUnload(() => {
    hideLoading()
    // The flag must not trigger locating on a later visit.
    if (getStorage(awayKey) === 1) removeStorage(awayKey)
  })

  return { located, relocate }
}
