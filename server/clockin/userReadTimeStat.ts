import { get } from '../framework/routes'

get('/client/userReadTimeStat/detail', ({ db, user }) => {
  const own = db.clockIns.filter(({ userId }) => userId === user.userId)
  return { totalClockDay: new Set(own.map(({ createTime }) => createTime.slice(0, 10))).size }
})
