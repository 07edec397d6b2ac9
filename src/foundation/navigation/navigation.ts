import { openPage, replacePage } from '@/runtime/pages'
import type { QueryInput } from '@/runtime/routeTable'
import { get } from '../request'
import type { UserHome } from '../records/user'

const purchaseVip = '/pagesmy/pages/setUp/memberVip'
const ownVip = '/pagesmy/pages/setUp/memberMyVip'

/** Opens a page on top of the current one. Who has been a member already sees the own membership page. */
export async function goRoute(target: string, query?: QueryInput): Promise<boolean> {
  if (target !== purchaseVip) return openPage(target, query)
  const reply = await get<UserHome | null>('/client/userHome/query')
  if (!reply) return false
  if (!reply.data) return openPage('/pages/index/login')
  return openPage(Number(reply.data.vipStatus) === 1 ? purchaseVip : ownVip, query)
}

export const redirectTo = replacePage

/** Opens the profile of whoever wrote, shared or commented. */
export async function toPersionCenter(person?: { userId?: string | null }) {
  if (person?.userId) await openPage('/pageshome/pages/other/persionCenter', { userId: person.userId })
}
