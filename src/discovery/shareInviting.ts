import type { LoginRecord } from '@/foundation/records/user'
import { getStorage } from '@/phone/storage'
import { addressOf, onShareAppMessage, onShareTimeline } from '@/runtime/pages'
import { queryText } from '@/runtime/routeTable'

/** A shared link to a page names whoever shared it, and nothing of what the page just shows. */
export function shareInviting(route: string) {
  const link = () => ({
    from: 'share',
    inviterShareBookNo: getStorage<LoginRecord>('userMessage')?.shareBookNo ?? '',
  })
  onShareAppMessage(() => ({ title: 'Pagora', path: addressOf(route, link()) }))
  onShareTimeline(() => ({ title: 'Pagora', query: queryText(link()) }))
}
