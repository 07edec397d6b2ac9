import { getStorage } from '@/phone/storage'
import { type RoutePath, addressOf, onShareAppMessage, onShareTimeline } from '@/runtime/pages'
import { queryText, type QueryInput } from '@/runtime/routeTable'

/** A shared link to a page names whoever shared it, and of what the page just shows only `query`. */
export function shareInviting(route: RoutePath, query: QueryInput = {}) {
  const link = () => ({
    from: 'share',
    ...query,
    inviterShareBookNo: getStorage('userMessage')?.shareBookNo ?? '',
  })
  onShareAppMessage(() => ({ title: 'Pagora', path: addressOf(route, link()) }))
  onShareTimeline(() => ({ title: 'Pagora', query: queryText(link()) }))
}
