import { onActivated, watch } from 'vue'
import { getStorage } from '@/phone/storage'
import { onAppHide } from '@/runtime/appEvents'
import { topPage } from '@/runtime/pages'

/**
 * For pages that forget what was ticked each time they appear. The returned function tells whether it stays this time:
 * nobody ticks thirty copies twice because the phone was locked or another app in front, and who was sent to the login
 * by a tap makes the same tap again.
 */
export function ticksStay() {
  let token = getStorage('token')
  let wasAway = false
  onAppHide(() => (wasAway = true))
  // Another page, or another tab of the shell, has been in front since.
  const forget = () => (wasAway = false)
  watch(topPage, forget, { flush: 'sync' })
  onActivated(forget)
  return () => {
    const before = token
    token = getStorage('token')
    const stay = wasAway || token !== before
    wasAway = false
    return stay
  }
}
