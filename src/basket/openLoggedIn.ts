import { goRoute } from '@/foundation/navigation/navigation'
import { store } from '@/foundation/store'
import { type PageAddress, openPage } from '@/runtime/pages'

/** Opens what a row of the basket stands for. A visitor logs in on the way. */
export const openLoggedIn = (target: PageAddress) =>
  store.loginStatus
    ? goRoute(target)
    : openPage('/pages/index/login', { scene: 0, url: JSON.stringify(encodeURIComponent(target)) })
