import { openPage, replacePage } from '@/runtime/pages'
import type { PageAddress, QueryInput } from '@/runtime/routeTable'
import { neverHadVip, queryUserHome } from '../records/user'
import { isAnswered } from '../request'

const purchaseVip = '/pagesmy/pages/setUp/memberVip'
const ownVip = '/pagesmy/pages/setUp/memberMyVip'

/** Like `openPage`, but sends current and former members to their membership page instead of the purchase page. */
export async function goRoute(target: PageAddress, query?: QueryInput): Promise<boolean> {
  if (target !== purchaseVip) return openPage(target, query)
  const reply = await queryUserHome()
  if (!isAnswered(reply)) return false
  if (!reply.data) return openPage('/pages/index/login')
  return openPage(neverHadVip(reply.data) ? purchaseVip : ownVip, query)
}

export const redirectTo = replacePage

/** Opens a user's profile page. */
export async function toPersionCenter(person?: { userId?: string | null }) {
  if (person?.userId) await openPage('/pageshome/pages/other/persionCenter', { userId: person.userId })
}
