import { isPosition, NO_PERMISSION, type Position } from '@/phone/position'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { hideLoading, showLoading } from '@/runtime/overlays'
import { openPage, topPage } from '@/runtime/pages'
import type { QueryInput } from '@/runtime/routeTable'
import { showAuthTipModal } from '../device/authorize'
import { getlocation, getlocationfind } from './location'
import {
  checkSystemEnableLocation,
  gotoAppPermissionSetting,
  judgeIosPermission,
  requestAndroidPermission,
  systemEnableLocation,
} from '../device/permission'
import type { City, Position as KnownPosition } from './region'
import { store } from '../store'

const permission = 'android.permission.ACCESS_FINE_LOCATION'
const regionPicker = 'pageshome/pages/cityPosition'

/** `known`: a region was chosen before; `found`: the phone's position has just told it. */
export type RegionState = 'known' | 'found'

let running: Promise<RegionState | undefined> | undefined

/**
 * What every action goes through that needs a region. Nothing when there is none yet: the user has been led to where
 * one is chosen, or location switched on. `picker` is what the region picker gets besides.
 */
export function ensureRegion(picker: QueryInput = {}): Promise<RegionState | undefined> {
  running ??= findRegion({ ...picker, hasBack: '-1' }).finally(() => (running = undefined))
  return running
}

async function findRegion(picker: QueryInput): Promise<RegionState | undefined> {
  if (takeStoredRegion()) return 'known'
  if (!getStorage('accessFile')) return firstTime(picker)
  // Who is in the system settings meanwhile is asked on coming back.
  if (!getStorage('xitondinwei')) await openPicker(picker)
}

async function firstTime(picker: QueryInput): Promise<RegionState | undefined> {
  if (!(await showAuthTipModal(permission))) return
  setStorage('accessFile', 1)
  if ((await requestAndroidPermission(permission)) === 1) {
    if (!(await judgeIosPermission('location'))) return void (await systemEnableLocation('home'))
    if (!(await locationSwitchedOn('xitondinwei', 'home'))) return
    if (await locate()) return 'found'
  }
  await openPicker(picker)
}

async function locate() {
  showLoading('定位中...')
  const found = (await getlocation()) === 1
  hideLoading()
  return found
}

/** For pages that show again: true when the user had been sent to switch location on and the region is known now. */
export async function resumeRegion(): Promise<boolean> {
  if (!getStorage('xitondinwei') || !getStorage('accessFile')) return false
  removeStorage('xitondinwei')
  if (await locate()) return true
  await openPicker({ hasBack: '2' })
  return false
}

/** Under which the page that sends the user away finds, when it shows again, that it has to ask anew. */
export type RetryKey = 'xitondinwei' | 'xitondinweifind'

/** True when location services are on; else the user is asked to switch them on. */
export async function locationSwitchedOn(retry: RetryKey = 'xitondinwei', origin?: 'home'): Promise<boolean> {
  if (await checkSystemEnableLocation()) return true
  setStorage(retry, 1)
  await systemEnableLocation(origin)
  return false
}

/**
 * The position for a list that is sorted by distance; an empty record when it can't be told just now. Nothing when
 * the user has been sent to the settings to allow it.
 */
export async function findPosition(retry?: RetryKey): Promise<Partial<Position> | undefined> {
  if (!(await locationSwitchedOn(retry))) return
  const answer = await getlocationfind()
  if (isPosition(answer)) return answer
  if (answer.code !== NO_PERMISSION) return {}
  await gotoAppPermissionSetting()
}

/** Shows the region that was chosen before, and where the phone was last. False when there is none. */
export function takeStoredRegion() {
  const region = getStorage<City | ''>('cityName')
  if (!region) return false
  store.setValue('cityName', region)
  const position = getStorage<KnownPosition | ''>('userPosition')
  if (position) store.setValue('userPosition', position)
  return true
}

async function openPicker(query: QueryInput): Promise<undefined> {
  if (topPage()?.route !== regionPicker) await openPage(`/${regionPicker}`, query)
}
