import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { get, refuse } from '../framework/routes'
import { copyOf } from '../records/copies'

declare module '../framework/records' {
  interface Db {
    bookShares: BookShare[]
  }
}

export interface BookShare {
  id: string
  ownerId: string
  /** 9 offered for loan, after its books have been checked */
  status: number
  /** The sharer has been told that the check is done. */
  told: boolean
}

records('bookShares', (_db, random) =>
  ['U1002', 'U1004', 'U1004'].map((ownerId) => ({
    id: newId('GX', random),
    ownerId,
    status: 9,
    told: false,
  })),
)

/** Each finished check is told once. */
get('/client/bookShare/queryShareVerifySuccessRemind', ({ db, user }) => {
  const checked = db.bookShares.filter(
    ({ ownerId, status, told }) => ownerId === user.userId && status === 9 && !told,
  )
  for (const share of checked) share.told = true
  return checked
})

get('/client/bookShare/bookItemDetail', ({ db, fields: { itemId } }) => copyOf(db, itemId))

get('/client/bookShare/total', ({ db, user }) => {
  const shared = db.copies.filter(({ shareUserId }) => shareUserId === user.userId)
  return {
    myShareBookNo: shared.length,
    shareOrderNo: new Set(shared.map(({ shareTime }) => shareTime)).size,
    myBookShareTimes: shared.reduce((sum, { loanTimes }) => sum + loanTimes, 0),
  }
})

/** The sharer has brought the books of a share order; the pavilion looks for them next. */
get('/client/bookShare/userConfirmShareBookArrive', ({ db, user, fields: { shareId } }) => {
  const share = db.bookShares.find(({ id, ownerId }) => id === shareId && ownerId === user.userId)
  if (!share) refuse('共享订单不存在')
  if (share.status !== 2) refuse('当前订单不可送书')
  share.status = 14
})
