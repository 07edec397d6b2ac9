import { setStorage } from '@/phone/storage'
import {
  type PageAddress,
  addressOf,
  outsideAddress,
  backPage,
  isRoute,
  openPage,
  pageStack,
  relaunchPage,
  replacePage,
} from '@/runtime/pages'
import { post } from '../request'
import { pagesAreStale } from './forgetUser'
import { store } from '../store'
import { shellTabs } from '../navigation/back'
import { neverHadVip, queryUserHome } from '../records/user'

/** Query parameters of the login pages. */
export interface LoginQuery {
  /** "0": closing without logging in returns to the previous page instead of the shell. */
  scene: string
  /** The page to open after the login, URI-encoded and written as a JSON string. */
  url: string
  /** The shell's tab to show after the login. */
  setIndexPage: string
  from: string
  isReadAssistant: string
}

/** Closing the login page without logging in leaves the pages below it open. */
export const keepsPagesBelow = ({ scene }: Partial<LoginQuery>) => scene === '0'

const shell = '/pages/index/index'
const membership = '/pagesmy/pages/setUp/memberVip'

/** Decodes the post-login target; undefined if it is malformed or not a route of the app. */
export function readTarget(url: string | undefined): PageAddress | undefined {
  if (!url) return
  try {
    const text: unknown = url.startsWith('"') ? JSON.parse(url) : url
    const target = String(text)
    const route = target.startsWith('/') ? target : decodeURIComponent(target)
    return isRoute(route) ? outsideAddress(route) : undefined
  } catch {
    return undefined
  }
}

/** Navigates after a successful login. `pages` is the number of login pages on top of the page that required it. */
export async function leaveAfterLogin(
  { url, setIndexPage, isReadAssistant }: Partial<LoginQuery>,
  pages = 1,
) {
  const target = readTarget(url)
  const asker = pageStack.at(-1 - pages)
  const logins = pageStack.slice(-pages)
  /** How many login pages are still to be closed: the user can go back without waiting for an answer. */
  const openLogins = () => logins.filter((page) => pageStack.includes(page)).length
  if (target) {
    // The page that asked for the login still holds what was entered; a new copy of it would not.
    if (asker && addressOf(asker.route, asker.query) === target && !pagesAreStale()) return backPage(pages)
    const page = target === membership ? await ownMembership() : target
    if (!pagesAreStale()) return openLogins() > 0 && replacePage(page)
    if (page.startsWith(shell)) return relaunchPage(page)
    await relaunchPage(shell)
    return openPage(page)
  }

  if (setIndexPage !== undefined) {
    const tab = Number(setIndexPage)
    if (tab === shellTabs.basket) store.setValue('bookBasketfrom', 0)
    store.setIndexPage(tab)
    return relaunchPage(shell)
  }
  if (pagesAreStale()) return relaunchPage(shell)
  if (isReadAssistant !== undefined) return replacePage('/pageshome/pages/readAssistant')

  if (!asker) return relaunchPage(shell)
  if (asker.route === 'pageshome/pages/findBooks') setStorage('shuaxinfind', 1)
  if (asker.route.includes('selfhelp')) await noteVisit(asker.query)
  return backPage(openLogins())
}

async function ownMembership(): Promise<PageAddress> {
  const reply = await queryUserHome()
  return neverHadVip(reply.data) ? membership : '/pagesmy/pages/setUp/memberMyVip'
}

/** Records that the user is in a self-service pavilion. The login stands whatever the answer. */
function noteVisit({ warehouseCode, scene }: Record<string, string>) {
  const code = warehouseCode === '111' ? '001' : warehouseCode || scene
  return post('/client/bookWarehouseLog/add', { warehouseCode: code }, true)
}
