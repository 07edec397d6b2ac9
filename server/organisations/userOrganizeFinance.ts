import { less } from '../framework/amounts'
import { records } from '../framework/records'
import { get, type Call } from '../framework/routes'
import { financeOf } from '../records/users'
import { answerAccount } from '../wallet/account'
import { balanceOf } from '../wallet/ledger'
import { isAdminOf, needSuperAdmin, pavilionsOf } from './members'

declare module '../framework/records' {
  interface Db {
    /** By organisation: last month's fee where the balance did not cover it. */
    unpaidFees: Partial<Record<string, number>>
  }
}

const monthlyFee = 60

records('unpaidFees', () => ({ O009: monthlyFee }))

/** The ledger, recharges and withdrawals are the super administrator's alone. */
const ownOrganize = ({ db, user, fields }: Call) => needSuperAdmin(db, user, fields.organizeId).organizeId

/** Administrators see the balance, from which they pay for shares; everybody sees the arrears. */
function summary({ db, visitor, fields: { organizeId } }: Call) {
  const arrearsMoney = Math.max(0, less(db.unpaidFees[organizeId] ?? 0, balanceOf(db, organizeId)))
  return { ...(isAdminOf(db, visitor?.userId, organizeId) && financeOf(db, organizeId)), arrearsMoney }
}

answerAccount('userOrganizeFinance', ownOrganize, summary)

get(
  '/client/userOrganizeFinance/monthlyEstimatedDeductionAmount',
  (call) => pavilionsOf(call.db, ownOrganize(call)).length * monthlyFee,
)
