import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'

/** How many applications wait in the organisations that the user manages; undefined when it could not be read. */
export async function countJoinApplications() {
  const path = '/client/userOrganize/queryUserJoinApplyList'
  const reply = await getData<{ userOrganizeJoinApplyList?: unknown[] }[]>(path, { pageSize: 1, pageNum: 1 })
  return rowsOf(reply)?.flatMap((group) => group.userOrganizeJoinApplyList ?? []).length
}
