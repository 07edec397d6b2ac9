import { showToast } from '@/runtime/overlays'

/**
 * Whether another sum is due than the page has `shown`: the user is then asked to look at it, and only the next tap
 * may pay. Every checkout asks this of the newest price before money or points move. `shown` is left out where the
 * page had no sum yet for what has just been chosen.
 */
export function isNewSum(shown: string | undefined, due: string | undefined) {
  if (shown === undefined || shown === due) return false
  showToast('价格有变动，请确认', { duration: 2000 })
  return true
}
