import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, refuse } from '../framework/routes'
import { daysFromNow, timeOf } from '../framework/time'
import { eventPoster } from '../pictures/still'
import { keepPicture } from '../records/uploads'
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
  activityType: string
  name: string
  configJson: string
  /** Shown between these moments; always without them. */
  showStartTime?: string
  showEndTime?: string
  /** Where it takes place; everywhere without it. */
  openCityId?: string
  popUpImage?: string
  activityStartTime?: string
  activityEndTime?: string
  activityPrizeBeanList?: ActivityPrizeBean[]
}

export interface ActivityPrizeBean {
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
export interface UserJoinActivity {
  id: string
  userId: string
  prizeId: string
  taskType: string
  taskId: string
  /** 1 running, 2 paid out, 3 reached */
  status: 1 | 2 | 3
  /** Likes collected. */
  recruitNum: number
  endTime: string
}

records('activityPlans', (db) => [
  { id: 'AP1', url: 'new_user_activity', activityType: '001', name: '新用户礼', configJson: '10_借书' },
  {
    id: 'AP2',
    url: '免费中心阅读券',
    activityType: '003',
    name: '集赞得阅读券',
    configJson: '',
    showStartTime: daysFromNow(-10),
    showEndTime: daysFromNow(60),
    activityStartTime: daysFromNow(-10),
    activityEndTime: daysFromNow(60),
    activityPrizeBeanList: [
      { recruitNum: 3, prizeValue: 5, prizeReceiveNum: 62 },
      { recruitNum: 8, prizeValue: 15, prizeReceiveNum: 18 },
      { recruitNum: 20, prizeValue: 50, prizeReceiveNum: 20 },
    ].map((prize, index) => ({
      ...prize,
      id: `PZ${index + 1}`,
      prizeName: `${prize.prizeValue}元阅读券`,
      taskType: '4',
      prizeNum: index === 2 ? 20 : 100,
    })),
  },
  // The guide covers the home page once; readers in Qingdao see it.
  {
    id: 'AP3',
    url: '20220601',
    activityType: '002',
    name: '夏日共读',
    configJson: '',
    openCityId: '370202',
    popUpImage: keepPicture(db, 'guide-1', () => eventPoster('夏日共读：每天一小时', 'Pagora', 3)),
  },
  {
    id: 'AP4',
    url: '10000@/pages/bookCity/index',
    activityType: '002',
    name: '新书上架',
    configJson: '',
    openCityId: '370202',
    popUpImage: keepPicture(db, 'guide-2', () => eventPoster('新书上架：去书城看看', 'Pagora', 5)),
  },
])

records('prizeTasks', () => [])

get('/client/activityPlan/queryWithOutPage', ({ db, fields: { url, activityType, regionId } }) =>
  db.activityPlans.filter(
    (plan) =>
      (!url || plan.url === url) &&
      (!activityType || plan.activityType === activityType) &&
      (!plan.openCityId || plan.openCityId === regionId),
  ),
)

/** The blocks of the free centre, each prize with the task that the reader has joined for it. */
get('/client/activityPlan/activityFreeCenterQuery', ({ db, visitor }) =>
  db.activityPlans
    .filter(({ url }) => url.startsWith('免费中心'))
    .map((plan) => ({
      ...plan,
      activityPrizeBeanList: plan.activityPrizeBeanList
        ?.map((prize) => ({
          ...prize,
          userJoinActivity: db.prizeTasks.findLast(
            (task) => task.userId === visitor?.userId && task.prizeId === prize.id,
          ),
        }))
        // The joined prize stands for the whole plan.
        .sort((one, other) => Number(!!other.userJoinActivity) - Number(!!one.userJoinActivity)),
    })),
)

get('/client/activityPlan/receivePrizeJoinActivity', ({ db, user: { userId }, fields }) => {
  const { prizeId, taskType, taskId } = fields
  if (!prizeId) refuse('奖品不存在')
  if (db.prizeTasks.some((task) => task.userId === userId && task.prizeId === prizeId && task.status === 1))
    refuse('您已参与该活动')
  const task = { id: newId('UJ'), userId, prizeId, taskType, taskId, recruitNum: 0, endTime: daysFromNow(3) }
  db.prizeTasks.push({ ...task, status: 1 })
  return db.prizeTasks.at(-1)
})

/** How the prizes of a plan are paid out and told. */
const payOuts: Record<
  string,
  { popType: 3 | 4 | 5; pay: (db: Db, userId: string, yuan: number) => unknown }
> = {
  免费中心阅读券: {
    popType: 3,
    pay: (db, userId, limitSmall) => giveCoupon(db, { userId, name: '集赞阅读券', limitSmall }),
  },
  免费中心书香补贴: {
    popType: 4,
    pay: addSubsidy,
  },
  免费中心新书: {
    popType: 5,
    pay: (db, userId) => giveCoupon(db, { userId, name: '新书免费领', usageAmountRange: 4 }),
  },
}

/** Who has come through the link of a task gives its owner a like; the last one that it takes brings the prize. */
export function likeTask(db: Db, taskId: string) {
  const task = db.prizeTasks.find(({ id }) => id === taskId)
  if (task?.status !== 1 || timeOf(task.endTime) < Date.now()) return task
  task.recruitNum++
  for (const { url, activityPrizeBeanList = [] } of db.activityPlans) {
    const prize = activityPrizeBeanList.find(({ id }) => id === task.prizeId)
    const payOut = payOuts[url]
    if (!prize || !payOut || task.recruitNum < prize.recruitNum) continue
    task.status = 2
    payOut.pay(db, task.userId, prize.prizeValue)
    announce(db, task, payOut.popType, { amount: prize.prizeValue })
  }
  return task
}
