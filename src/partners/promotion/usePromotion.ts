import { basketCount } from '@/foundation/login/loginState'
import { store } from '@/foundation/store'
import { addressOf, onShareAppMessage, usePage, type QueryInput, type RoutePath } from '@/runtime/pages'

/** A promotion page that is shared by link: notes the inviter and answers a share with the sender's `fields`. */
export function usePromotion(route: RoutePath, fields: () => QueryInput) {
  const { query } = usePage()
  if ('inviterShareBookNo' in query) store.setValue('inviterShareBookNo', query.inviterShareBookNo ?? '')
  // Restores the login when the page was opened from outside.
  void basketCount()

  const sharePath = () => addressOf(route, { from: 'share', ...fields() })
  onShareAppMessage(() => ({ title: 'Pagora一起分享读书', path: sharePath() }))

  return { scene: 'from' in query ? 1 : 0, sharePath }
}
