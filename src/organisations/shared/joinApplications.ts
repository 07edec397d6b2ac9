import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { ApplyGroup } from '../people/person'

/** The applications that wait in the organisations that the user manages; undefined when they could not be read. */
export async function queryJoinApplications() {
  const path = '/client/userOrganize/queryUserJoinApplyList'
  return rowsOf(await getData<ApplyGroup[]>(path, { pageSize: 1, pageNum: 1 }))
}

export const applicationsIn = (groups?: ApplyGroup[]) =>
  groups?.flatMap((group) => group.userOrganizeJoinApplyList ?? [])

export const countJoinApplications = async () => applicationsIn(await queryJoinApplications())?.length

/** What a member wrote when joining. Without a note it is recorded with empty brackets: "13800000001（）". */
export const joiningRemark = (remark?: string | null) => remark?.replace(/（）$/, '') ?? ''
