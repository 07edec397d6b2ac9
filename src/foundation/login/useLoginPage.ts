import { onBackPress, onUnload, pageStack, relaunchPage, topPage, usePage } from '@/runtime/pages'
import { leaveAfterLogin } from './afterLogin'
import { store } from '../store'

const shell = 'pages/index/index'

/**
 * What all login pages have in common: the way back is closed until the user has logged in, and who leaves
 * without a login starts again at the shell, unless the page was opened with `scene` "0". Answers what leads on after
 * the login; `pages`: how many login pages lie over the page that asked.
 */
export function useLoginPage() {
  const page = usePage()
  const { query } = page
  onBackPress(() => !store.loginStatus)
  onUnload(() => {
    if (store.loginStatus || query.scene === '0') return
    const next = topPage()?.route
    const isThere = next === 'pages/index/login' || (next === shell && pageStack.length === 1)
    if (!isThere) void relaunchPage(`/${shell}`)
  })

  return async (pages = 1) => {
    // Who has closed the page before the answer came stays where they are now.
    if (pageStack.includes(page)) await leaveAfterLogin(query, pages)
  }
}
