import type { Db } from './framework/records'
import { get } from './framework/routes'
import { financeOf, type User } from './records/users'

/** The signed-in user's profile. */
export function userHome(db: Db, user: User) {
  const { keeps: _keeps, appleId: _appleId, ...profile } = user
  return {
    ...profile,
    shareNo: db.copies.filter(({ shareUserId }) => shareUserId === user.userId).length,
    loanNo: 0,
    donationNo: 0,
    follow: 0,
    fans: 0,
    coupon: 0,
    depositFrozen: financeOf(db, user.userId).depositFrozen,
  }
}

get('/client/userHome/query', ({ db, user }) => userHome(db, user))

get('/client/bookShare/total', ({ db, user }) => {
  const shared = db.copies.filter(({ shareUserId }) => shareUserId === user.userId)
  return {
    myShareBookNo: shared.length,
    shareOrderNo: new Set(shared.map(({ shareTime }) => shareTime)).size,
    myBookShareTimes: shared.reduce((sum, { loanTimes }) => sum + loanTimes, 0),
  }
})

/** Whether the reader follows the service's official account, for which a bound WeChat account stands here. */
get('/client/wechatofficial/isFollow', ({ user }) => Boolean(user.wechatId))
