import { get } from '../framework/routes'
import { timeText } from '../framework/time'
import { streakOf } from '../points/userTaskProgress'
import { clockDays } from './userPunchClock'

get('/client/userReadTimeStat/detail', (call) => {
  const days = clockDays(call)
  const since = (prefix: string) => days.filter((day) => day.startsWith(prefix)).length
  return {
    monthClockDay: since(timeText().slice(0, 7)),
    yearClockDay: since(timeText().slice(0, 4)),
    continuousClockDay: streakOf(call.db, call.user),
    totalClockDay: days.length,
  }
})
