import { store } from '@/foundation/store'
import { openPage } from '@/runtime/pages'

/** Opens the login page for a visitor, who comes back here afterwards. */
export function loggedIn() {
  if (!store.loginStatus) void openPage('/pages/index/login')
  return store.loginStatus
}
