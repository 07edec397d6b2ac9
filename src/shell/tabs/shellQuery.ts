import { store } from '@/foundation/store'

/** What a link, a code or another page may ask of the shell. */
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

const tabOf = (text: string | undefined) => {
  const tab = Number(text)
  return Number.isInteger(tab) && tab > 0 && tab < 5 ? tab : 0
}

/** "S123state2": who invited, and the tab to open. */
export function readScene(scene: string) {
  const [inviter = '', tab] = scene.split('state')
  return { inviter, tab: tabOf(tab) }
}

/** Notes who has brought the user here, and answers the tab to show. */
export function takeQuery(query: Partial<ShellQuery>): number {
  const { state, scene, inviterShareBookNo, freeid, isDefaultSelect } = query
  const code = scene ? readScene(scene) : undefined
  store.setValue('inviterShareBookNo', code?.inviter ?? inviterShareBookNo ?? '')
  store.setValue('freeid', freeid ?? '')
  store.setValue('inviterUserId', '')
  if (state) return tabOf(state)
  // The feed stands on the home tab, whichever one was open last.
  return code?.tab ?? (isDefaultSelect ? 0 : store.indexPage)
}
