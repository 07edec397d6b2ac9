import { store } from '@/foundation/store'
import { relaunchPage } from '@/runtime/pages'

/** Where coupons and cards are spent. */
export function toBookCity() {
  store.setIndexPage(1)
  return relaunchPage('/pages/index/index', { state: 1, isGetPreferential: 1 })
}
