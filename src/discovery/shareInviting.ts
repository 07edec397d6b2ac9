import { getStorage } from '@/phone/storage'
import { type RoutePath, addressOf, onShareAppMessage, onShareTimeline } from '@/runtime/pages'
import { queryText } from '@/runtime/routeTable'

/** A shared link to a page names whoever shared it, and nothing of what the page just shows. */
export function shareInviting(route: RoutePath) {
  const link = () => ({
    from: 'share',
    inviterShareBookNo: getStorage('userMessage')?.shareBookNo ?? '',
  })
  onShareAppMessage(() => ({ title: 'Pagora', path: addressOf(route, link()) }))
  onShareTimeline(() => ({ title: 'Pagora', query: queryText(link()) }))
}
