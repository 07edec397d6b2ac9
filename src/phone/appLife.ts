import { setAppInFront } from '@/runtime/appEvents'
import { isNative, platform } from './platform'

const phone = () => import('@capacitor/app')

/** Tells the rest of the app when it comes to the front and goes to the back. Called once at start. */
export function startAppLife() {
  document.addEventListener('visibilitychange', () => setAppInFront(!document.hidden))
  addEventListener('pagehide', () => setAppInFront(false))
  addEventListener('pageshow', () => setAppInFront(!document.hidden))
  if (!isNative) void import('./desk/mouse')
}

/** Android's back key or gesture. The page stack handles a browser's back button itself. */
export async function onBackKey(work: () => void) {
  if (isNative) await (await phone()).App.addListener('backButton', work)
}

/** Closes the app; a browser shows an empty tab in its place. */
export async function exitApp() {
  if (platform === 'android') await (await phone()).App.exitApp()
  else if (platform === 'ios') await (await import('./native/phoneAccess')).phoneAccess.exitApp()
  else location.replace('about:blank')
}

/** Starts the app anew, with the package that was installed last. */
export async function restartApp() {
  if (isNative) await (await import('@capawesome/capacitor-live-update')).LiveUpdate.reload()
  else location.reload()
}

/** Hides the splash screen once the first page can be seen. */
export async function hideLaunchScreen() {
  if (isNative) await (await import('@capacitor/splash-screen')).SplashScreen.hide()
}

/** Says that the app has started: an update that doesn't within 15 seconds is rolled back. */
export async function keepUpdate() {
  if (isNative) await (await import('@capawesome/capacitor-live-update')).LiveUpdate.ready()
}

/** The app was opened by a link. The plugin holds the link of a cold start back until there is a listener. */
export async function onOpenedByLink(work: (address: string) => void) {
  if (isNative) await (await phone()).App.addListener('appUrlOpen', ({ url }) => work(url))
}
