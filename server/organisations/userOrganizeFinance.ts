import { get, refuse, type Call } from '../framework/routes'
import { pavilionOf } from '../records/pavilions'
import { answerAccount } from '../wallet/account'

/** An organisation's account is for those who belong to it. */
function ownOrganize({ db, user, fields: { organizeId } }: Call) {
  const belongs = db.warehouseMembers.some(
    ({ userId, warehouseCode, status }) =>
      userId === user.userId && status === 2 && pavilionOf(db, warehouseCode)?.ownerId === organizeId,
  )
  return belongs ? organizeId : refuse('您不是该组织的成员')
}

answerAccount('userOrganizeFinance', ownOrganize)

const monthlyFee = 60

get('/client/userOrganizeFinance/monthlyEstimatedDeductionAmount', (call) => {
  const organizeId = ownOrganize(call)
  return call.db.pavilions.filter(({ ownerId }) => ownerId === organizeId).length * monthlyFee
})
