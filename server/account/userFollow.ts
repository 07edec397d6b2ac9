import { records, type Db } from '../framework/records'
import { get, paged, refuse, remove, type Call } from '../framework/routes'
import { faceOf } from '../records/users'

declare module '../framework/records' {
  interface Db {
    follows: Follow[]
  }
}

interface Follow {
  userId: string
  beFollowUserId: string
}

records('follows', () => [
  { userId: 'U1001', beFollowUserId: 'U1002' },
  { userId: 'U1002', beFollowUserId: 'U1001' },
  { userId: 'U1001', beFollowUserId: 'U1006' },
  { userId: 'U1004', beFollowUserId: 'U1001' },
])

const find = (db: Db, userId: string | undefined, beFollowUserId: string | undefined) =>
  db.follows.find((follow) => follow.userId === userId && follow.beFollowUserId === beFollowUserId)

/** How a reader stands to another one: 0 not at all, 1 follows, 2 is followed, 3 both. */
export const followStatus = (db: Db, userId: string | undefined, other: string) =>
  (find(db, userId, other) ? 1 : 0) + (find(db, other, userId) ? 2 : 0)

get('/client/userFollow/addFollow', ({ db, user: { userId }, fields: { beFollowUserId } }) => {
  if (beFollowUserId === userId || !db.users.some((other) => other.userId === beFollowUserId))
    refuse('用户不存在')
  if (!find(db, userId, beFollowUserId)) db.follows.push({ userId, beFollowUserId })
})

get('/client/userFollow/removeFollow', ({ db, user: { userId }, fields: { beFollowUserId } }) => {
  const follow = find(db, userId, beFollowUserId)
  if (follow) remove(db.follows, follow)
})

/** Readers as a list shows them, the latest first, each with the caller's own relation to them. */
const listOf = ({ db, user, fields }: Call, userIds: string[]) =>
  paged(
    userIds.toReversed().map((userId) => {
      const { userName: nickName, userImage } = faceOf(db, userId)
      return { userId, nickName, userImage, followStatus: followStatus(db, user.userId, userId) }
    }),
    fields,
  )

/** Whom a reader follows, by default the caller; `beFollowUserId` asks for one of them. */
get('/client/userFollow/queryFollowUser', (call) => {
  const { db, user, fields } = call
  const follows = db.follows.filter(
    ({ userId, beFollowUserId }) =>
      userId === (fields.userId || user.userId) &&
      (!fields.beFollowUserId || beFollowUserId === fields.beFollowUserId),
  )
  return listOf(
    call,
    follows.map(({ beFollowUserId }) => beFollowUserId),
  )
})

get('/client/userFollow/queryBeFollowUser', (call) => {
  const { db, user, fields } = call
  const fans = db.follows.filter(({ beFollowUserId }) => beFollowUserId === (fields.userId || user.userId))
  return listOf(
    call,
    fans.map(({ userId }) => userId),
  )
})
