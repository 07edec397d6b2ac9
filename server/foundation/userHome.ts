import { isUnused } from '@/wallet/shared/coupon'
import { followStatus } from '../account/userFollow'
import { readerFigures } from '../account/userProfile'
import { no, yes } from '../framework/codes'
import type { Db } from '../framework/records'
import { get, paged } from '../framework/routes'
import { financeOf, type User } from '../records/users'

/** The signed-in user's profile. */
function userHome(db: Db, user: User) {
  const { keeps: _keeps, appleId: _appleId, ...profile } = user
  return {
    ...profile,
    ...readerFigures(db, user.userId),
    pointGrade: db.pointGrades
      .flatMap(({ childGrades }) => childGrades)
      .findLast(({ min }) => min <= user.point)?.childGradeNum,
    nickNameUpdateType: user.userName.includes('书友') ? yes : no,
    coupon: db.coupons.filter((coupon) => coupon.userId === user.userId && isUnused(coupon)).length,
    depositFrozen: financeOf(db, user.userId).depositFrozen,
  }
}

get('/client/userHome/query', ({ db, user }) => userHome(db, user))

get('/client/userHome/userQuery', ({ db, visitor, fields }) =>
  paged(
    db.users
      .filter(({ userName, keeps }) => !keeps.length && userName.includes(fields.nickname))
      .map(({ userId, userName, userImage }) => ({
        userId,
        nickName: userName,
        userImage,
        followStatus: followStatus(db, visitor?.userId, userId),
      })),
    fields,
  ),
)
