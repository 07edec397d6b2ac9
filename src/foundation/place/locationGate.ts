import { isPosition, NO_PERMISSION, type Position } from '@/phone/position'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { awaited } from '@/runtime/asker'
import { hideLoading, showLoading } from '@/runtime/overlays'
import { openPage, topPage } from '@/runtime/pages'
import type { QueryInput } from '@/runtime/routeTable'
import { showAuthTipModal } from '../device/authorize'
import { getlocation, getlocationfind, hasFoundRegion } from './location'
import {
  androidAnswers,
  checkSystemEnableLocation,
  gotoAppPermissionSetting,
  judgeIosPermission,
  requestAndroidPermission,
  systemEnableLocation,
} from '../device/permission'
import { store } from '../store'

const permission = 'android.permission.ACCESS_FINE_LOCATION'
const regionPicker = 'pageshome/pages/cityPosition'

/** `known`: a region was already stored; `found`: it was just derived from the device's position. */
type RegionState = 'known' | 'found'

/** `none`: the region picker is to follow; `declined`: the user was asked and doesn't want to be located. */
type Finding = RegionState | 'none' | 'declined' | undefined

let running: Promise<Finding> | undefined

/**
 * Guard for actions that need a region. Without one it sends the user to the region picker or the location settings
 * and resolves with undefined. `picker` is extra query for the picker; `from` names a page that waits for the region.
 */
export async function ensureRegion(picker: QueryInput = {}): Promise<RegionState | undefined> {
  running ??= findRegion().finally(() => (running = undefined))
  const found = await awaited(running)
  if (found === 'known' || found === 'found') return found
  // A tap can be repeated, but a page that waits would stay empty.
  if (found === 'none' || (found && picker.from)) await openPicker({ ...picker, hasBack: '-1' })
}

async function findRegion(): Promise<Finding> {
  if (takeStoredRegion()) return 'known'
  if (!getStorage('accessFile')) return firstTime()
  // If the user was sent to the system settings, `resumeRegion` takes over on return.
  return getStorage('xitondinwei') ? undefined : 'none'
}

async function firstTime(): Promise<Finding> {
  if (!(await showAuthTipModal(permission))) return 'declined'
  setStorage('accessFile', 1)
  if ((await requestAndroidPermission(permission)) !== androidAnswers.granted) return 'none'
  if (!(await judgeIosPermission('location'))) return void (await systemEnableLocation('home'))
  if (!(await locationSwitchedOn('xitondinwei', 'home'))) return
  return (await locate()) ? 'found' : 'none'
}

async function locate() {
  showLoading('定位中...')
  const found = hasFoundRegion(await getlocation())
  hideLoading()
  return found
}

/** Call from `onShow`: true if the user has returned from the location settings and a region was found. */
export async function resumeRegion(): Promise<boolean> {
  if (!getStorage('xitondinwei') || !getStorage('accessFile')) return false
  removeStorage('xitondinwei')
  if (await locate()) return true
  await openPicker({ hasBack: '2' })
  return false
}

/** Storage flag that tells a page to retry locating when the user returns from the settings. */
export type RetryKey = 'xitondinwei' | 'xitondinweifind'

/** True when location services are on; else the user is asked to switch them on. */
export async function locationSwitchedOn(retry: RetryKey = 'xitondinwei', origin?: 'home'): Promise<boolean> {
  if (await checkSystemEnableLocation()) return true
  setStorage(retry, 1)
  await systemEnableLocation(origin)
  return false
}

/**
 * The position for sorting by distance: an empty object if unavailable, undefined if the user was sent to the
 * settings.
 */
export async function findPosition(retry?: RetryKey): Promise<Partial<Position> | undefined> {
  if (!(await locationSwitchedOn(retry))) return
  const answer = await getlocationfind()
  if (isPosition(answer)) return answer
  if (answer.code !== NO_PERMISSION) return {}
  await gotoAppPermissionSetting()
}

/** Restores the saved region and last position into the store. False if no region is saved. */
export function takeStoredRegion() {
  const region = getStorage('cityName')
  if (!region) return false
  store.setValue('cityName', region)
  const position = getStorage('userPosition')
  if (position) store.setValue('userPosition', position)
  return true
}

async function openPicker(query: QueryInput): Promise<undefined> {
  if (topPage()?.route !== regionPicker) await openPage(`/${regionPicker}`, query)
}
