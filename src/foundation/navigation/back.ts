import { removeStorage } from '@/phone/storage'
import { backPage, pageStack, relaunchPage } from '@/runtime/pages'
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
  /** Go to the shell when this is the only page on the stack. */
  aloneToShell?: boolean
  /** Also clear the current organisation when going to the home tab. */
  leaveOrganize?: boolean
}

/** What the back arrow of every bar does. */
export async function goBack({ scene, aloneToShell, leaveOrganize }: BackRule = {}) {
  if (Number(scene) === 1) {
    if (leaveOrganize) removeStorage('organizeId')
    return relaunchTab(0)
  }
  if (aloneToShell && pageStack.length === 1) return relaunchPage(shell)
  return backPage()
}

/** Leaves this page and the one that led to it, as from a result past its form. */
export const goBackTwo = async () => (await backPage(2)) || relaunchPage(shell)
