// Every change of a user's points goes through `changePoints` and leaves a row in the history.
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { refuse } from '../framework/routes'
import { timeText } from '../framework/time'

declare module '../framework/records' {
  interface Db {
    pointsAccounts: { userId: string; points: number; pointsLastYear: number }[]
    /** Oldest first. */
    pointsFlows: PointsFlow[]
  }
}

const pointsTypes = { spent: '1', earned: '2', refunded: '3' } as const

interface PointsFlow {
  id: string
  userId: string
  description: string
  createTime: string
  /** Always above 0. */
  pointsValue: number
  pointsType: (typeof pointsTypes)[keyof typeof pointsTypes]
}

// The first user starts with 8260 and 340, a balance of 8600; the others have nothing from last
// year.
records('pointsAccounts', (db, random) =>
  db.users.map(({ userId }, index) => ({
    userId,
    points: index ? random.int(20, 900) : 8260,
    pointsLastYear: index ? 0 : 340,
  })),
)

records('pointsFlows', (db, random) =>
  Array.from({ length: 36 }, (_, index) => {
    const [description, pointsValue, move] = random.pick([
      ['读书打卡任务完成', 5, 'earned'],
      ['分享好友任务完成', 2, 'earned'],
      ['发布内容任务完成', 10, 'earned'],
      ['积分兑换商品', 300, 'spent'],
      ['订单取消退回', 300, 'refunded'],
    ] as const)
    // The lowest index lies furthest back, which keeps the rows oldest first. These samples don't
    // touch `pointsAccounts`, so they need not add up to the balance.
    const createTime = timeText(db.madeAt - (36 - index) * 47_000_000)
    return {
      id: orderNumber(random),
      userId: 'U1001',
      description,
      createTime,
      pointsValue,
      pointsType: pointsTypes[move],
    }
  }),
)

export function pointsAccountOf(db: Db, userId: string) {
  let account = db.pointsAccounts.find((known) => known.userId === userId)
  // A user without an account gets an empty one, stored at once. Callers thus hold the stored
  // object and can change it directly, but even asking for a balance may add a record.
  if (!account) db.pointsAccounts.push((account = { userId, points: 0, pointsLastYear: 0 }))
  return account
}

export function pointsBalanceOf(db: Db, userId: string) {
  const { points, pointsLastYear } = pointsAccountOf(db, userId)
  return points + pointsLastYear
}

/** Last year's points are spent first. A seed gives the `createTime`. */
export function changePoints(
  db: Db,
  userId: string,
  move: keyof typeof pointsTypes,
  pointsValue: number,
  description: string,
  createTime = timeText(),
) {
  // A change of 0 leaves no row, which keeps `pointsValue` above 0 and lets callers pass orders
  // without points.
  if (!pointsValue) return
  const account = pointsAccountOf(db, userId)
  if (move === 'spent') {
    // Checked before anything is changed, so a refusal leaves account and history as they were.
    if (pointsBalanceOf(db, userId) < pointsValue) refuse('积分不足')
    // Spending 500 from 8260 and 340 takes all 340 of last year and 160 of `points`, leaving 8100
    // and 0. A later refund goes wholly to `points`.
    const old = Math.min(account.pointsLastYear, pointsValue)
    account.pointsLastYear -= old
    account.points -= pointsValue - old
  } else account.points += pointsValue
  const pointsType = pointsTypes[move]
  db.pointsFlows.push({ id: orderNumber(), userId, description, createTime, pointsValue, pointsType })
}
