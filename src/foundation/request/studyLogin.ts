import { getStorage, removeStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { addressOf, openPage, replacePage, topPage } from '@/runtime/pages'
import type { Flag } from './index'
import { needsLogin, success, type Reply } from './reply'
import { store } from '../store'

const loginPage = 'pages/index/login'
/** Study pages that a visitor may look at: the login opens on top of them instead of in their place. */
const openToVisitors = new Set(['home', 'index', 'productMarket', 'productDetail', 'rules', 'rating'])

export const isStudyPath = (path: string) => path.startsWith('/client/personalBookstore/')

let leaving = false

/** Login guard for personal-study pages: true when logged in, otherwise opens the login page. */
export function requireStudyLogin(): boolean {
  if (store.loginStatus && getStorage('token')) return true
  const page = topPage()
  if (page?.route === loginPage || leaving) return false
  leaving = true
  const route = page?.route ?? 'pagesstudy/pages/home'
  const url = JSON.stringify(encodeURIComponent(addressOf(route, page?.query)))
  const closed = route.startsWith('pagesstudy/pages/') && !openToVisitors.has(route.split('/').pop()!)
  // A page that was never touched holds nothing but what failed to load, so it is opened anew after the login.
  const open = closed && !page?.touched ? replacePage : openPage
  void open(`/${loginPage}`, { scene: 0, url }).finally(() => (leaving = false))
  return false
}

/** Handles expired logins and error toasts for personal-study paths; false for any other path. */
export function handleStudyResponse(path: string, reply: Reply, flag?: Flag): boolean {
  if (!isStudyPath(path)) return false
  if (needsLogin(reply)) {
    removeStorage('token')
    store.setValue('loginStatus', false)
    if (flag !== 'background') requireStudyLogin()
  } else if (!success(reply) && flag !== 'wutip' && flag !== 'background') {
    showToast(reply.resultDes || '请求失败，请稍后重试')
  }
  return true
}
