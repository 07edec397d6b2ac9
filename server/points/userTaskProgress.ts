import { records } from '../framework/records'
import { post } from '../framework/routes'
import { timeText } from '../framework/time'
import { givePoints } from '../shell/basePopMessage'

declare module '../framework/records' {
  interface Db {
    finishedTasks: { userId: string; taskType: string; day: string }[]
  }
}

records('finishedTasks', () => [])

/** A task of the points page, 2 for sharing; it counts once a day. */
post('/client/userTaskProgress/complete', ({ db, user, fields: { taskType } }) => {
  const done = { userId: user.userId, taskType, day: timeText().slice(0, 10) }
  if (
    db.finishedTasks.some(
      (task) => task.userId === done.userId && task.taskType === taskType && task.day === done.day,
    )
  )
    return
  db.finishedTasks.push(done)
  givePoints(db, user, 2, '分享任务完成')
})
