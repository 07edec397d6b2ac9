import { relaunchTab, shellTabs } from '@/foundation/navigation/back'

/** Where coupons and cards are spent. */
export function toBookCity() {
  return relaunchTab(shellTabs.bookCity, { state: 1, isGetPreferential: 1 })
}
