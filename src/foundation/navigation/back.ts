import { removeStorage } from '@/phone/storage'
import { backPage, pageStack, relaunchPage, type Page } from '@/runtime/pages'
import type { QueryInput } from '@/runtime/routeTable'
import { store } from '../store'

const shell = '/pages/index/index'

/** Closes every page and shows a tab of the shell: 0 is the home tab, 1 the book city. */
export function relaunchTab(tab: number, query?: QueryInput) {
  store.setIndexPage(tab)
  return relaunchPage(shell, query)
}

export interface BackRule {
  /** 1: the page was opened by a shared link or a code, so the way back leads to the home tab. */
  scene?: number | string
  /** Also clear the current organisation when going to the home tab. */
  leaveOrganize?: boolean
}

/** The pages that ask before they are left, see `useUnsaved.ts`. */
export const leavingGuards = new WeakMap<Page, { pass: () => Promise<boolean>; settle: () => void }>()

/** What was entered on a page has been saved, so leaving it loses nothing. */
export const entrySaved = (page: Page | undefined) => page && leavingGuards.get(page)?.settle()

/** What the back arrow of every bar does; from the only page it leads to the shell. False when the user stays. */
export async function goBack({ scene, leaveOrganize }: BackRule = {}) {
  const guard = leavingGuards.get(pageStack.at(-1)!)
  if (guard && !(await guard.pass())) return false
  if (Number(scene) === 1) {
    if (leaveOrganize) removeStorage('organizeId')
    return relaunchTab(0)
  }
  if (pageStack.length === 1) return relaunchPage(shell)
  return backPage()
}

/** Leaves this page and the one that led to it, as from a result past its form. */
export const goBackTwo = async () => (await backPage(2)) || relaunchPage(shell)
