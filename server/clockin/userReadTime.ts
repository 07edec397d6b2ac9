import { records } from '../framework/records'
import { bytes, get, post, refuse } from '../framework/routes'
import { timeText } from '../framework/time'
import { melody } from '../pictures/melody'

declare module '../framework/records' {
  interface Db {
    readTimes: { userId: string; minutes: number; createTime: string }[]
  }
}

records('readTimes', () => [])

post('/client/userReadTime/add', ({ db, user: { userId }, fields }) => {
  const minutes = fields.fixedReadTime || fields.durationReadTime
  if (!/^\d+$/.test(minutes)) refuse('阅读时长不正确')
  db.readTimes.push({ userId, minutes: Number(minutes), createTime: timeText() })
})

get('/client/userReadTime/queryNowDayReadTime', ({ db, user }) => {
  const today = timeText().slice(0, 10)
  return db.readTimes
    .filter(({ userId, createTime }) => userId === user.userId && createTime.startsWith(today))
    .reduce((sum, { minutes }) => sum + minutes, 0)
})

get('/clockRecord/bell.aac', () => bytes(melody('bell', 3), 'audio/wav'))
