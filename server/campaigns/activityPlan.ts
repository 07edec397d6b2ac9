import { popTypes } from '@/shell/popups/popTypes'
import { isTaskIn, taskStatus } from '@/shell/popups/taskStatus'
import { couponKind } from '@/wallet/shared/coupon'
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, paged, refuse } from '../framework/routes'
import { daysFromNow, timeOf } from '../framework/time'
import { giveCoupon } from '../records/vouchers'
import { announce } from '../shell/basePopMessage'
import { addSubsidy } from '../wallet/ledger'

declare module '../framework/records' {
  interface Db {
    activityPlans: ActivityPlan[]
    prizeTasks: UserJoinActivity[]
  }
}

/** A campaign of the platform. */
export interface ActivityPlan {
  id: string
  /** The code by which the app asks for it. */
  url: string
  /** 002 a guide over the home page, 003 a block of the free centre, 004 more points, 001 all others */
  activityType: string
  activityPlanName: string
  configJson: string
  /** Shown between these moments; always without them. */
  showStartTime?: string
  showEndTime?: string
  /** Where it takes place; everywhere without it. */
  openCityId?: string
  popUpImage?: string
  bannerImage?: string
  /** Of the free centre's new books, joined by commas. */
  newBookImgId?: string
  activityReceiveCouponCount?: number
  activityStartTime?: string
  activityEndTime?: string
  activityPrizeBeanList?: ActivityPrizeBean[]
}

interface ActivityPrizeBean {
  id: string
  prizeName: string
  taskType: string
  /** Likes that it takes. */
  recruitNum: number
  /** Yuan. */
  prizeValue: number
  /** How many there are, and how many readers have taken one. */
  prizeNum: number
  prizeReceiveNum: number
}

/** A reader's task in the free centre. */
interface UserJoinActivity {
  id: string
  userId: string
  prizeId: string
  taskType: string
  taskId: string
  /** See `taskStatus`. */
  status: 1 | 2 | 3
  /** Likes collected. */
  recruitNum: number
  endTime: string
}

const isCollecting = (task?: UserJoinActivity) => isTaskIn(task, 'collecting')

records('prizeTasks', () => [])

get('/client/activityPlan/queryWithOutPage', ({ db, fields: { url, activityType, regionId } }) =>
  db.activityPlans.filter(
    (plan) =>
      (!url || plan.url === url) &&
      (!activityType || plan.activityType === activityType) &&
      (!plan.openCityId || plan.openCityId === regionId),
  ),
)

get('/client/activityPlan/detail', ({ db, fields }) => planOf(db, fields.id))

export const planOf = (db: Db, planId: string) =>
  db.activityPlans.find(({ id }) => id === planId) ?? refuse('活动不存在')

get('/client/activityPlan/moreActivityQuery', ({ db, fields }) =>
  paged(
    db.activityPlans
      .filter(({ bannerImage }) => bannerImage)
      .sort((one, other) => other.showStartTime!.localeCompare(one.showStartTime!)),
    fields,
  ),
)

/** The reader's latest task in a plan, unless it has run out. */
function taskIn(db: Db, { activityPrizeBeanList = [] }: ActivityPlan, userId?: string) {
  const task = db.prizeTasks.findLast(
    (task) => task.userId === userId && activityPrizeBeanList.some(({ id }) => id === task.prizeId),
  )
  return task && isCollecting(task) && timeOf(task.endTime) < Date.now() ? undefined : task
}

/** The blocks of the free centre. `queryType` 2 leaves a finished task out, so that the prizes show again. */
get('/client/activityPlan/activityFreeCenterQuery', ({ db, visitor, fields }) => {
  const withoutFinished = fields.queryType === '2'
  return db.activityPlans
    .filter(({ url }) => url.startsWith('免费中心'))
    .map((plan) => {
      const task = taskIn(db, plan, visitor?.userId)
      if (!task || (withoutFinished && !isCollecting(task))) return plan
      const prizes = plan.activityPrizeBeanList!
      // The joined prize goes first and stands for the whole plan.
      const joined = { ...prizes.find(({ id }) => id === task.prizeId), userJoinActivity: task }
      return { ...plan, activityPrizeBeanList: [joined, ...prizes.filter(({ id }) => id !== task.prizeId)] }
    })
})

get('/client/activityPlan/receivePrizeJoinActivity', ({ db, user: { userId }, fields }) => {
  const { prizeId, taskType, taskId } = fields
  const isAsked = ({ id }: ActivityPrizeBean) => id === prizeId
  const plan =
    db.activityPlans.find((plan) => plan.activityPrizeBeanList?.some(isAsked)) ?? refuse('奖品不存在')
  const prize = plan.activityPrizeBeanList!.find(isAsked)!
  if (isCollecting(taskIn(db, plan, userId))) refuse('您已参与该活动')
  if (prize.prizeReceiveNum >= prize.prizeNum) refuse('奖品已抢光')
  prize.prizeReceiveNum++
  const task = { id: newId('UJ'), userId, prizeId, taskType, taskId, recruitNum: 0, endTime: daysFromNow(3) }
  db.prizeTasks.push({ ...task, status: taskStatus.collecting })
})

/** How the prizes of a plan are paid out and told. */
const payOuts: Record<string, { popType: number; pay: (db: Db, userId: string, yuan: number) => unknown }> = {
  免费中心阅读券: {
    popType: popTypes.coupon,
    pay: (db, userId, limitSmall) => giveCoupon(db, { userId, name: '集赞阅读券', limitSmall }),
  },
  免费中心书香补贴: {
    popType: popTypes.subsidy,
    pay: addSubsidy,
  },
  免费中心新书: {
    popType: popTypes.newBook,
    pay: (db, userId) => giveCoupon(db, { userId, name: '新书免费领', usageAmountRange: couponKind.newBook }),
  },
}

/** Who has come through the link of a task gives its owner a like; the last one that it takes brings the prize. */
export function likeTask(db: Db, taskId: string) {
  const task = db.prizeTasks.find(({ id }) => id === taskId)
  if (!task || !isCollecting(task) || timeOf(task.endTime) < Date.now()) return task
  task.recruitNum++
  for (const { url, activityPrizeBeanList = [] } of db.activityPlans) {
    const prize = activityPrizeBeanList.find(({ id }) => id === task.prizeId)
    const payOut = payOuts[url]
    if (!prize || !payOut || task.recruitNum < prize.recruitNum) continue
    task.status = taskStatus.paidOut
    payOut.pay(db, task.userId, prize.prizeValue)
    announce(db, task, payOut.popType, { amount: prize.prizeValue })
  }
  return task
}
