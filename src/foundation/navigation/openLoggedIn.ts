import { goRoute } from './navigation'
import { store } from '../store'
import { type PageAddress, openPage } from '@/runtime/pages'

/** Opens a page that needs a login. A visitor logs in on the way. */
export const openLoggedIn = (target: PageAddress) =>
  store.loginStatus
    ? goRoute(target)
    : openPage('/pages/index/login', { scene: 0, url: JSON.stringify(encodeURIComponent(target)) })

/** Whether the user is logged in. A visitor is sent to the login page, and comes back here afterwards. */
export function requireLogin() {
  if (!store.loginStatus) void openPage('/pages/index/login')
  return store.loginStatus
}
