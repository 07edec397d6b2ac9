/*
 * Keeps the daily tasks that earn points. `finishTask` is the way in for a task just done: it
 * notes the deed in `finishedTasks`, works out the reward and hands it to `givePoints`. The task
 * list counts today's deeds from the same records, except for the clock-in, which it reads from
 * `db.clockIns`. Days are compared as the first ten characters of a time text.
 */
import { records, type Db } from '../framework/records'
import { bytes, get, post, refuse } from '../framework/routes'
import { daysFromNow, timeText } from '../framework/time'
import { circle, rect, sans, shade, svg, text } from '../pictures/svg'
import type { User } from '../records/users'
import { givePoints } from '../shell/basePopMessage'

declare module '../framework/records' {
  interface Db {
    finishedTasks: { userId: string; taskType: number; day: string }[]
  }
}

records('finishedTasks', () => [])

/** A round is a day. */
const tasks = {
  clockIn: { taskType: 1, taskName: '读书打卡', basePoints: 2, completeQuantity: 1 },
  share: { taskType: 2, taskName: '分享好友', basePoints: 2, completeQuantity: 1 },
  invite: { taskType: 3, taskName: '邀请新人', basePoints: 50, completeQuantity: 3 },
  publish: { taskType: 4, taskName: '发布内容', basePoints: 10, completeQuantity: 1 },
  browse: { taskType: 5, taskName: '浏览商品', basePoints: 5, completeQuantity: 1 },
}

const dayOf = (moment: string) => moment.slice(0, 10)

const timesToday = (db: Db, { userId }: User, taskType: number) =>
  db.finishedTasks.filter(
    (done) => done.userId === userId && done.taskType === taskType && done.day === dayOf(timeText()),
  ).length

/** Days in a row with a clock-in, up to today or yesterday. */
export function streakOf(db: Db, { userId }: User) {
  const days = new Set(
    db.clockIns.filter((one) => one.userId === userId).map(({ createTime }) => dayOf(createTime)),
  )
  // A user who hasn't clocked in yet today keeps the streak, as counting then starts from
  // yesterday. Without a clock-in on either day the result is 0.
  const from = days.has(dayOf(timeText())) ? 0 : 1
  let streak = 0
  while (days.has(dayOf(daysFromNow(-from - streak)))) streak++
  return streak
}

/** Goes by the streak before today's clock-in, as the app announces it. */
function signInPoints(db: Db, user: User) {
  const rules: { days: number; points: number }[] = JSON.parse(db.parameters.signInExtraPointsRule || '[]')
  // Today's clock-in must already be stored, for 1 is taken off the streak. A streak of 7 counts
  // as 6, so of rules for 3 and 7 days the first applies. `findLast` needs the rules in rising
  // order of days.
  return rules.findLast(({ days }) => streakOf(db, user) - 1 >= days)?.points
}

function multipleToday(db: Db) {
  const today = dayOf(timeText())
  const plan = db.activityPlans.find(({ url }) => url === 'points_ratio_activity')
  // Both end days count. A plan without a start has already begun, while one without an end isn't
  // running, since no day sorts before an empty text.
  const running = plan && dayOf(plan.showStartTime ?? '') <= today && today <= dayOf(plan.showEndTime ?? '')
  return running ? Number(JSON.parse(plan.configJson).pointsMultiple) : 1
}

/** Pays for a task that has just been done and tells the user, unless today's round is complete. */
export function finishTask(db: Db, user: User, name: keyof typeof tasks) {
  const { taskType, taskName, basePoints, completeQuantity } = tasks[name]
  if (timesToday(db, user, taskType) >= completeQuantity) return
  db.finishedTasks.push({ userId: user.userId, taskType, day: dayOf(timeText()) })
  // The streak's points replace the base points and aren't added to them; without a matching rule
  // the base points stand.
  const points = (name === 'clockIn' && signInPoints(db, user)) || basePoints
  givePoints(db, user, points * multipleToday(db), `${taskName}任务完成`)
}

get('/client/user/task/list', ({ db, user }) =>
  Object.values(tasks).map((task) => {
    const clockedIn = db.clockIns.some(
      ({ userId, createTime }) => userId === user.userId && dayOf(createTime) === dayOf(timeText()),
    )
    // The comparison is by identity, which works because `Object.values` hands out the same
    // objects that `tasks` holds.
    const times = task === tasks.clockIn ? Number(clockedIn) : timesToday(db, user, task.taskType)
    const finished = times >= task.completeQuantity
    return { ...task, thisRoundCompletedTimes: times, thisRoundFinished: finished, todayFinished: finished }
  }),
)

/** The app reports only what the server can't see for itself. */
post('/client/userTaskProgress/complete', ({ db, user, fields }) => {
  // Other task types are refused here, so a client can't claim them by a request.
  const reported = ['share', 'browse'] as const
  const task = reported.find((name) => fields.taskType === String(tasks[name].taskType))
  finishTask(db, user, task ?? refuse('任务不存在'))
})

const banner = () =>
  svg(
    864,
    720,
    shade('ground', '#1C50C0', '#3D8BFD'),
    rect(0, 0, 864, 720, 'url(#ground)'),
    ...[190, 280].map((radius) => circle(432, 270, radius, '#fff', 'opacity="0.08"')),
    circle(432, 270, 130, '#FFB020'),
    text(432, 315, 124, '#fff', '分', `${sans} text-anchor="middle" font-weight="700"`),
    text(432, 590, 72, '#fff', '读书攒积分，好礼随心换', `${sans} text-anchor="middle" font-weight="600"`),
  )

// Both names give the same drawing. It is SVG in spite of the `.png` path, so the content type has
// to say so.
for (const name of ['share_points', 'share_06'])
  get(`/myImg/${name}.png`, () => bytes(banner(), 'image/svg+xml'))
