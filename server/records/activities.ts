import {
  activityOwnerTypes,
  feeTypes,
  hasRegistration,
  isFamily,
  summaryStatus,
} from '@/activities/shared/activityCodes'
import { activityStatus } from '@/activities/shared/activityStatus'
import { no, yes } from '../framework/codes'
import { newId } from '../framework/ids'
import type { Random } from '../framework/random'
import { records, type Db } from '../framework/records'
import { timeText } from '../framework/time'
import { eventPoster } from '../pictures/still'
import { momentOf } from './posts'
import { activityList } from './postTexts'
import { keepPicture } from './uploads'

declare module '../framework/records' {
  interface Db {
    activities: ActivityWarehouse[]
  }
}

export interface ActivityWarehouse {
  id: string
  /** See `activityOwnerTypes`. */
  activityOwnerType: '1' | '2'
  /** Empty for a user's. */
  warehouseCode: string
  /** Who published it. */
  userId: string
  activityName: string
  province: string
  provinceCode: string
  city: string
  cityCode: string
  county: string
  countyCode: string
  latitude: number
  longitude: number
  address: string
  activityTime: string
  activityEndTime: string
  /** Seconds. */
  activityDuration: number
  registrationDeadline: string
  contactPhone: string
  wechatNo: string
  promotionImage: string
  coverImageId: string
  /** Blocks of text and pictures as JSON. */
  activityIntroduction: string
  /** 1 for single people, 2 for families, 3 none */
  registrationForm: 1 | 2 | 3
  maxRegistrationCount: number | null
  maxAdultCount: number | null
  maxChildCount: number | null
  /** See `feeTypes`. */
  registrationFeeType: 1 | 2
  registrationFee: number | null
  adultFeeType: 1 | 2 | null
  childFeeType: 1 | 2 | null
  adultFeeAmount: number | null
  childFeeAmount: number | null
  /** 1 on the spot, 2 none */
  signInType: 1 | 2
  /** See `activityStatus`. */
  status: 1 | 2 | 3 | 4 | 5
  registrationKey1: string
  registrationKey2: string
  registrationKey3: string
  registrationKey4: string
  registrationKey5: string
  /** See `summaryStatus`. */
  summaryStatus: 1 | 2
  summaryContent: string
  createTime: string
  updateTime: string
}

const hour = 60 * 60 * 1000
const day = 24 * hour
const duration = 2 * 60 * 60

const blocks = (...list: [type: 'text' | 'image', value: string][]) =>
  JSON.stringify(list.map(([type, value], index) => ({ type, value, show: false, index })))

const times = (start: number, deadline = start - day / 4) => ({
  activityTime: timeText(start),
  activityEndTime: timeText(start + duration * 1000),
  activityDuration: duration,
  registrationDeadline: timeText(deadline),
})

/** A line is name, days from now, hour, registration form, fee and introduction. */
function activityOf(db: Db, random: Random, line: string, index: number, place: number): ActivityWarehouse {
  const [activityName = '', days, clock, form, fee, introduction = ''] = line.split('|')
  const pavilion = db.pavilions[place]!
  const registrationForm = Number(form) as 1 | 2 | 3
  const forFamilies = isFamily({ registrationForm })
  const takesRegistrations = hasRegistration({ registrationForm })
  const amount = Number(fee) || null
  const feeType = amount ? feeTypes.charged : feeTypes.free
  const poster = () => eventPoster(activityName, pavilion.warehouse, index)
  const { warehouseCode, province, city, county, countyCode, latitude, longitude, address } = pavilion
  return {
    id: newId('HD', random),
    activityOwnerType: activityOwnerTypes.pavilion,
    userId: 'K2001',
    warehouseCode,
    province,
    city,
    county,
    countyCode,
    latitude,
    longitude,
    address,
    provinceCode: countyCode.slice(0, 2),
    cityCode: countyCode.slice(0, 4),
    activityName,
    ...times(new Date(db.madeAt + Number(days) * day).setHours(Number(clock), 0, 0, 0)),
    contactPhone: '13900000001',
    wechatNo: '',
    promotionImage: [keepPicture(db, `event-${index + 1}`, poster), `pavilion-${warehouseCode}-2`].join(','),
    coverImageId: '',
    activityIntroduction: blocks(['text', introduction]),
    registrationForm,
    maxRegistrationCount: takesRegistrations ? random.int(8, 30) : null,
    maxAdultCount: forFamilies ? 2 : null,
    maxChildCount: forFamilies ? 2 : null,
    registrationFeeType: feeType,
    registrationFee: forFamilies ? null : amount,
    adultFeeType: forFamilies ? feeTypes.free : null,
    childFeeType: forFamilies ? feeType : null,
    adultFeeAmount: null,
    childFeeAmount: forFamilies ? amount : null,
    signInType: takesRegistrations ? yes : no,
    status: activityStatus.open,
    registrationKey1: forFamilies ? '孩子年龄' : '',
    registrationKey2: '',
    registrationKey3: '',
    registrationKey4: '',
    registrationKey5: '',
    summaryStatus: summaryStatus.missing,
    summaryContent: '',
    createTime: timeText(db.madeAt - (40 + index) * day),
    updateTime: '',
  }
}

/** One activity in each further state: of the first pavilion, or of the first reader. */
function showcase({ madeAt }: Db) {
  const thisHour = new Date(madeAt).setMinutes(0, 0, 0)
  const own = {
    activityOwnerType: activityOwnerTypes.user,
    warehouseCode: '',
    userId: 'U1001',
    contactPhone: '13800000001',
  } as const
  const summaryContent = blocks(
    ['text', '来了九位朋友，从傍晚聊到打烊。\n有人带来了自己腌的咸鸭蛋，说要配着《端午的鸭蛋》读。'],
    ['image', 'scene-3'],
    ['text', '下一次读《受戒》，老地方见。'],
  )
  return {
    full: [
      '六个人的《百年孤独》|6|19|1|0|只有六把椅子，一起理清布恩迪亚家的七代人。',
      { maxRegistrationCount: 6, wechatNo: 'pagora_chen' },
    ],
    promoted: ['手冲咖啡与村上春树|8|15|1|0|一杯咖啡的时间，读一个短篇。', { maxRegistrationCount: 4 }],
    preparing: [
      '诗歌朗读夜|1|19|1|0|带一首你喜欢的诗来。',
      { status: activityStatus.signUpOver, registrationDeadline: timeText(thisHour - hour) },
    ],
    running: [
      '亲子绘本剧排练|0|0|2|0|孩子选角色，大人做道具。',
      { status: activityStatus.signUpOver, ...times(thisHour - hour / 2) },
    ],
    ended: ['旧书修补工作坊|-3|14|1|0|给散了页的老朋友做个小手术。', { status: activityStatus.ended }],
    summarised: [
      '汪曾祺的人间滋味|-12|18|1|0|读几篇写吃的散文。',
      { status: activityStatus.ended, summaryStatus: summaryStatus.submitted, summaryContent },
    ],
    cancelled: ['护城河边读宋词|-6|9|1|0|边走边读，下雨改期。', { status: activityStatus.cancelled }],
    draft: ['新年换书会|20|14|1|0|用一本旧书，换一个新的开始。', { status: activityStatus.draft }],
    own: ['林间的阳台读书会|9|15|1|0|这个月读《额尔古纳河右岸》。', own],
    ownEnded: [
      '一起读完《活着》|-9|15|1|0|读完的、没读完的都欢迎。',
      { ...own, status: activityStatus.ended },
    ],
    ownDraft: ['春天的散步书单|30|10|1|0|还在想路线。', { ...own, status: activityStatus.draft }],
  } satisfies Record<string, [string, Partial<ActivityWarehouse>]>
}

export type Showcase = keyof ReturnType<typeof showcase>

/** The id of a seeded activity in a certain state. */
export const showcaseId = (state: Showcase) => `HD-${state}`

records('activities', (db, random) => {
  const list = activityList.trim().split('\n')
  return [
    ...list.map((line, index) => ({
      ...activityOf(db, random, line, index, (index * 5) % 7),
      createTime: momentOf(db, random, index, list.length),
    })),
    ...Object.entries(showcase(db)).map(([state, [line, changes]], index) => ({
      ...activityOf(db, random, line, list.length + index, 0),
      id: showcaseId(state as Showcase),
      ...changes,
    })),
  ]
})
