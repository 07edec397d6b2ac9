import { shellTabs } from '@/foundation/navigation/back'
import { store } from '@/foundation/store'

/** Query parameters of the shell page. */
export interface ShellQuery {
  state: string
  from: string
  /** A share number, the word "state" and a tab, as short codes carry them. */
  scene: string
  inviterShareBookNo: string
  freeid: string
  mallCategory: string
  /** The tab of the feed to open on: "circle" or "activity". */
  isDefaultSelect: string
  isGetPreferential: string
}

const tabOf = (text: string | undefined) =>
  Object.values(shellTabs).find((tab) => tab === Number(text)) ?? shellTabs.home

/** Parses a scene such as "S123state2" into the inviter's share number and the tab. */
function readScene(scene: string) {
  const [inviter = '', tab] = scene.split('state')
  return { inviter, tab: tabOf(tab) }
}

/** Stores the inviter from the query and returns the tab to show. */
export function takeQuery(query: Partial<ShellQuery>): number {
  const { state, scene, inviterShareBookNo, freeid, isDefaultSelect } = query
  const code = scene ? readScene(scene) : undefined
  store.setValue('inviterShareBookNo', code?.inviter ?? inviterShareBookNo ?? '')
  store.setValue('freeid', freeid ?? '')
  if (state) return tabOf(state)
  // The feed is on the home tab, so `isDefaultSelect` overrides the last open tab.
  return code?.tab ?? (isDefaultSelect ? shellTabs.home : store.indexPage)
}
