import { get, paged } from '../framework/routes'
import { isKeeperOf, needKeeper } from '../management/keepers'
import { pavilionOf } from '../records/pavilions'

/** Those who have joined one of the organisation's pavilions that the caller keeps. */
get('/client/applet/userOrganizeMember/query', ({ db, user, fields }) => {
  needKeeper(user)
  const members = db.warehouseMembers.filter(
    ({ userId, warehouseCode, status }) =>
      status === 2 &&
      (!fields.userId || userId === fields.userId) &&
      pavilionOf(db, warehouseCode)?.ownerId === fields.organizeId &&
      isKeeperOf(user, warehouseCode),
  )
  return paged(
    members.map(({ userId, remark }) => ({ userId, remark })),
    fields,
  )
})
