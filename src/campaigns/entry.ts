import { store } from '@/foundation/store'
import { onShow, openPage, type Query } from '@/runtime/pages'

/** A page's query with the pairs of a scanned code's `scene`; a shared link counts as a friend's invitation. */
export function activityEntryOptions(query: Partial<Query> = {}) {
  const options = { ...query }
  try {
    for (const piece of decodeURIComponent(query.scene ?? '').split('&')) {
      const at = piece.indexOf('=')
      if (at >= 0) options[piece.slice(0, at)] = piece.slice(at + 1)
    }
  } catch {
    // A scene that can't be decoded adds nothing.
  }
  if (!options.entry && options.from === 'share') options.entry = 'friend'
  return options
}

/** The next login credits whoever shared the link. */
export function preserveBenefitInviter({ inviterShareBookNo }: Partial<Query>) {
  if (inviterShareBookNo) store.setValue('inviterShareBookNo', inviterShareBookNo)
}

/** Runs on every show of a page that is for readers only; a visitor gets the login page instead. */
export const onShowLoggedIn = (work: () => unknown) =>
  onShow(() => (store.loginStatus ? work() : openPage('/pages/index/login')))
