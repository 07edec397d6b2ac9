import { hasWarning, mustBePaidFor } from '@/loans/shared/loanOrderItem'
import { records } from '../framework/records'
import { get } from '../framework/routes'
import { daysFromNow } from '../framework/time'
import { bookPhoto } from '../pictures/still'
import { titleOf } from '../records/titles'
import { keepPicture } from '../records/uploads'

declare module '../framework/records' {
  interface Db {
    returnChecks: CheckRecord[]
  }
}

/** A problem that a keeper found on a returned copy. */
interface CheckRecord {
  id: string
  /** The loan after which it was found; empty for loans that are no longer kept. */
  billId: string
  operatorName: string
  bookItemId: string
  createTime: string
  imgGroupId: string
  /** An id of `_xiatou2`. */
  problemType: string
  problemAddr: string
}

const findings = [
  { age: 120, problemType: '6', problemAddr: '封底' },
  { age: 64, problemType: '1', problemAddr: '内页+12' },
  { age: 2, problemType: '2', problemAddr: '内页+87' },
]

/** Every copy that failed its last check has a history. */
records('returnChecks', (db) =>
  db.loanOrderItems
    .filter((item) => hasWarning(item) || mustBePaidFor(item))
    .flatMap(({ bookItemId, categoryId, loanOrderId }) =>
      findings.map(({ age, ...finding }) => {
        const photo = `check-${bookItemId}-${age}`
        const imgGroupId = keepPicture(db, photo, () => bookPhoto(titleOf(db, categoryId)!, photo))
        const made = {
          billId: age < 30 ? loanOrderId : '',
          operatorName: '陈店长',
          createTime: daysFromNow(-age),
        }
        return { id: `${bookItemId}${age}`, bookItemId, imgGroupId, ...made, ...finding }
      }),
    ),
)

get('/client/orderLoan/checkItem', ({ db, user: _user, fields }) =>
  db.returnChecks
    .filter(({ bookItemId }) => bookItemId === fields.itemId)
    .map(({ createTime, imgGroupId, problemType, problemAddr }) => ({
      createTime,
      imgGroupId,
      problemType,
      problemAddr,
    })),
)
