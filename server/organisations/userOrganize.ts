import { get } from '../framework/routes'
import { isKeeperOf } from '../management/keepers'
import { pavilionOf } from '../records/pavilions'
import type { WarehouseMember } from './warehouseAccess'

/** The applications that wait for whoever keeps the pavilions, by organisation. */
get('/client/userOrganize/queryUserJoinApplyList', ({ db, user }) => {
  const groups: Record<string, { userOrganizeJoinApplyList: WarehouseMember[] }> = {}
  for (const member of db.warehouseMembers) {
    const { status, warehouseCode } = member
    if (status !== 1 || !isKeeperOf(user, warehouseCode)) continue
    const { ownerId } = pavilionOf(db, warehouseCode)!
    groups[ownerId] ??= { userOrganizeJoinApplyList: [] }
    groups[ownerId].userOrganizeJoinApplyList.push(member)
  }
  return Object.values(groups)
})
