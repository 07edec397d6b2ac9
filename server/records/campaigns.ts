import type { ActivityPlan } from '../campaigns/activityPlan'
import { records, type Db } from '../framework/records'
import { daysFromNow } from '../framework/time'
import { eventPoster } from '../pictures/still'
import { titleNamed } from './titles'
import { keepPicture } from './uploads'

function period(start: number, end: number) {
  const [from, to] = [daysFromNow(start), daysFromNow(end)]
  return { showStartTime: from, showEndTime: to, activityStartTime: from, activityEndTime: to }
}

type Prize = [id: string, likes: number, yuan: number, left: number]

const freePlan = (id: string, url: string, configJson: string, prizes: Prize[]): ActivityPlan => ({
  id,
  url,
  activityType: '003',
  activityPlanName: url,
  configJson,
  ...period(-10, 60),
  activityPrizeBeanList: prizes.map(([id, recruitNum, prizeValue, left]) => ({
    id,
    prizeName: `${prizeValue}元奖品`,
    // A note, where something has to be published.
    taskType: '4',
    recruitNum,
    prizeValue,
    prizeNum: 100,
    prizeReceiveNum: 100 - left,
  })),
})

const likeRules = '每位通过邀请卡片登录的新用户计1个赞。\n参与后3天内集满即可领取，奖品领完为止。'

// The home tab shows the last one.
const freePlans = (db: Db) => [
  freePlan('AP5', '免费中心书香补贴', likeRules, [
    ['PZ4', 2, 2, 70],
    ['PZ5', 6, 8, 45],
    ['PZ6', 15, 20, 9],
  ]),
  {
    ...freePlan('AP6', '免费中心新书', '发布笔记或书评，3天内集满点赞即得&ldquo;新书券&rdquo;一张。', [
      ['PZ7', 10, 45, 30],
    ]),
    newBookImgId: ['野草', '朝花夕拾', '牡丹亭'].map((name) => titleNamed(db, name).smallImgId).join(','),
  },
  freePlan('AP2', '免费中心阅读券', JSON.stringify({ ruleRemark: likeRules }), [
    ['PZ1', 3, 5, 38],
    ['PZ2', 8, 15, 82],
    ['PZ3', 20, 50, 0],
  ]),
]

/** Those with a banner; what they hand out stands in `campaignGifts`. */
const listed: [id: string, url: string, name: string, start: number, end: number][] = [
  ['RB1', 'reading_benefit', '每月阅读好礼', -1, 365],
  ['AP7', '20220619', '周末借书有礼', -6, 20],
  ['AP8', '20221015', '到店读书，请你喝一杯', -12, 30],
  ['AP9', '20220601', '书香补贴限时领', -35, 10],
  ['AP10', '20220601', '限量十元阅读券', -40, 10],
  ['AP11', '20220601', '开学季共读', -75, -45],
]

records('activityPlans', (db) => [
  {
    id: 'AP1',
    url: 'new_user_activity',
    activityType: '001',
    activityPlanName: '新用户礼',
    configJson: '10_借书',
  },
  ...freePlans(db),
  {
    id: 'PR1',
    url: 'points_ratio_activity',
    activityType: '004',
    activityPlanName: '积分翻倍',
    configJson: JSON.stringify({ pointsMultiple: 2 }),
    ...period(-3, 2),
  },
  // The guide covers the home page once; readers in Qingdao see it.
  {
    id: 'AP3',
    url: '20220601',
    activityType: '002',
    activityPlanName: '夏日共读',
    configJson: JSON.stringify({ prizeRemark: ['6元阅读券，限量500张。'] }),
    openCityId: '370202',
    popUpImage: keepPicture(db, 'guide-1', () => eventPoster('夏日共读：每天一小时', 'Pagora', 3)),
    ...period(-3, 27),
    bannerImage: 'scene-9',
  },
  {
    id: 'AP4',
    url: '10000@/pages/bookCity/index',
    activityType: '002',
    activityPlanName: '新书上架',
    configJson: '',
    openCityId: '370202',
    popUpImage: keepPicture(db, 'guide-2', () => eventPoster('新书上架：去书城看看', 'Pagora', 5)),
    ...period(-20, 40),
    bannerImage: 'scene-10',
  },
  ...listed.map(([id, url, activityPlanName, start, end], index) => ({
    id,
    url,
    activityType: '001',
    activityPlanName,
    configJson: '',
    activityReceiveCouponCount: 1,
    bannerImage: `scene-${index + 1}`,
    ...period(start, end),
  })),
])
