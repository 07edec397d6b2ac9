import { records, type Db } from '../framework/records'
import { get, refuse, remove } from '../framework/routes'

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
