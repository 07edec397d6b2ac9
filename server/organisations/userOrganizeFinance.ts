import { get, refuse } from '../framework/routes'
import { pavilionOf } from '../records/pavilions'
import { financeOf } from '../records/users'

/** An organisation's account, for those who belong to it. */
get('/client/userOrganizeFinance/query', ({ db, user, fields: { organizeId } }) => {
  const belongs = db.warehouseMembers.some(
    ({ userId, warehouseCode, status }) =>
      userId === user.userId && status === 2 && pavilionOf(db, warehouseCode)?.ownerId === organizeId,
  )
  return belongs ? financeOf(db, organizeId) : refuse('您不是该组织的成员')
})
