import { followStatus } from '../account/userFollow'
import { readerFigures } from '../account/userProfile'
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
    nickNameUpdateType: user.userName.includes('书友') ? 1 : 2,
    coupon: db.coupons.filter(({ userId, status }) => userId === user.userId && status === 1).length,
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
