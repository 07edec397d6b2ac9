import { getStorage } from '@/phone/storage'

/**
 * For pages that forget what was ticked each time they appear. The returned function tells whether the user has logged
 * in since its last call: who was sent to the login by a tap makes the same tap again, with the same ticks.
 */
export function loginBetween() {
  let last = getStorage('token')
  return () => {
    const before = last
    last = getStorage('token')
    return last !== before
  }
}
