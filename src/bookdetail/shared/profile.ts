import { get, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { isMember, type UserHome } from '@/foundation/records/user'

const member = 2
const lapsed = 3

/** Keeps the signed-in reader's profile in the store up to date; a membership that has run out counts as none. */
export async function refreshProfile() {
  if (!store.loginStatus) return
  const reply = await get<UserHome | null>('/client/userHome/query')
  if (!success(reply) || !reply.data) return
  const { userName: nickName, vipStatus: known } = reply.data
  const vipStatus = Number(known) === member && !isMember(reply.data) ? lapsed : known
  store.setValue('userMessage', { ...reply.data, nickName, vipStatus })
}
