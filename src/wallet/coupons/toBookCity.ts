import { relaunchTab } from '@/foundation/navigation/back'

/** Where coupons and cards are spent. */
export function toBookCity() {
  return relaunchTab(1, { state: 1, isGetPreferential: 1 })
}
