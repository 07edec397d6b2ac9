import { platform } from './platform'

export type AndroidPermission =
  | 'android.permission.ACCESS_FINE_LOCATION'
  | 'android.permission.READ_EXTERNAL_STORAGE'
  | 'android.permission.WRITE_EXTERNAL_STORAGE'
  | 'android.permission.CAMERA'
  | 'android.permission.CALL_PHONE'

/** `photoLibrary` is reading from the album, `photoAdding` saving into it: iOS asks for each of its own. */
export type AccessKind = 'location' | 'camera' | 'photoLibrary' | 'photoAdding'

export type PermissionAnswer = 'granted' | 'refused' | 'refusedForGood'

const plugin = () => import('./native/phoneAccess')

/**
 * Whether Android allows it already, of the position at least the approximate one. Other systems ask by themselves when
 * the ability is used: true.
 */
export async function isGranted(permission: AndroidPermission): Promise<boolean> {
  if (platform !== 'android') return true
  return (await (await plugin()).phoneAccess.isGranted({ permission })).granted
}

/** Lets Android ask the user. Rejects with `code` and `message` when the system can't ask. */
export async function requestPermission(permission: AndroidPermission): Promise<PermissionAnswer> {
  if (platform !== 'android') return 'granted'
  const answer = plugin().then(async ({ phoneAccess }) => (await phoneAccess.request({ permission })).answer)
  for (const listener of listeners) listener(permission, answer)
  return answer
}

type RequestListener = (permission: AndroidPermission, answer: Promise<PermissionAnswer>) => void
const listeners = new Set<RequestListener>()

/** Hears every request to Android as it starts, until the returned function is called. */
export function onPermissionRequest(listener: RequestListener) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** The authorisation status as iOS numbers it; undefined on other systems. */
export async function accessStatus(kind: AccessKind): Promise<number | undefined> {
  if (platform !== 'ios') return undefined
  return (await (await plugin()).phoneAccess.status({ kind })).status
}

/** Whether the app may know where it is; never asks. "prompt": nobody was asked yet. */
export async function locationAccess(): Promise<PermissionState> {
  // Android doesn't tell a refusal from a question that is still open.
  if (platform === 'android')
    return (await isGranted('android.permission.ACCESS_FINE_LOCATION')) ? 'granted' : 'denied'
  const status = await accessStatus('location')
  if (status !== undefined) return status === 0 ? 'prompt' : status > 2 ? 'granted' : 'denied'
  const asked = navigator.permissions?.query({ name: 'geolocation' })
  return (await asked?.catch(() => undefined))?.state ?? 'prompt'
}

/** Whether the phone's location services are switched on. */
export async function locationServicesOn(): Promise<boolean> {
  if (platform === 'web') return true
  return (await (await plugin()).phoneAccess.locationServicesOn()).on
}

/** The app's own page in the system settings. False when it can't be opened: a browser has none. */
export async function openAppSettings(): Promise<boolean> {
  if (platform === 'web') return false
  const opening = (await plugin()).phoneAccess.openAppSettings()
  return opening.then(
    () => true,
    () => false,
  )
}

/** The page of the system settings where location services are switched on. */
export async function openLocationSettings() {
  if (platform !== 'web') await (await plugin()).phoneAccess.openLocationSettings()
}
