import { minutePart, momentOf, time, type DateText } from '@/foundation/format/dates'
import { fixed, type Amount } from '@/foundation/money'
import { activityBlockList } from '@/foundation/records/activityBlocks'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, success, type Reply } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { hasSummary, isFamily, isFree } from './activityCodes'
import { activityStatus, isActivityIn } from './activityStatus'

export * from './activityCodes'
export * from './activityStatus'

export const questionKeys = [
  'registrationKey1',
  'registrationKey2',
  'registrationKey3',
  'registrationKey4',
  'registrationKey5',
] as const

/** An event of a pavilion or of a user. */
export type ActivityWarehouse = { id: string } & Sparse<
  {
    /** See `activityOwnerTypes`. */
    activityOwnerType: Code
    warehouseCode: string
    warehouseName: string
    publisherName: string
    activityName: string
    province: string
    provinceCode: string
    city: string
    cityCode: string
    county: string
    countyCode: string
    latitude: number | string
    longitude: number | string
    address: string
    activityTime: string
    activityEndTime: string
    /** Seconds. */
    activityDuration: number | string
    registrationDeadline: string
    contactPhone: string
    wechatNo: string
    /** Image ids joined by commas. */
    promotionImage: string
    coverImageId: string
    /** Read it with `activityBlockList`. */
    activityIntroduction: string
    /** 1 individuals, 2 families, 3 no registration */
    registrationForm: Code
    /** Persons or families. */
    maxRegistrationCount: number | string
    /** Per family. */
    maxAdultCount: number | string
    maxChildCount: number | string
    /** See `feeTypes`. */
    registrationFeeType: Code
    registrationFee: Amount
    adultFeeType: Code
    adultFeeAmount: Amount
    childFeeType: Code
    childFeeAmount: Amount
    /** 1 by code on site, 2 none */
    signInType: Code
    /** See `activityStatus`. */
    status: Code
    /** See `summaryStatus`. */
    summaryStatus: Code
    summaryContent: string
    createTime: string
    updateTime: string
  } & Record<(typeof questionKeys)[number], string>
>

type Activity = Omit<ActivityWarehouse, 'id'>

export const summaryOf = (activity: Activity) =>
  hasSummary(activity) ? activityBlockList(activity.summaryContent) : []

/** The status by the phone's clock: a passed deadline closes the registration. 0 when there is none. */
export function localStatus(activity: Activity, now = Date.now()) {
  const isLate = isActivityIn(activity, 'open') && momentOf(activity.registrationDeadline) < now
  return isLate ? activityStatus.signUpOver : Number(activity.status) || 0
}

/** Start and end as one line, or the start alone with its weekday. */
export function formatTime(start: DateText, end?: DateText) {
  if (!start) return ''
  if (end) return `${minutePart(start)} 至 ${minutePart(end)}`
  const weekday = '日一二三四五六'[new Date(momentOf(start)).getDay()]
  return weekday ? `${time(start, 'quanbu')} 周${weekday} ${time(start, 'shifen')}` : start
}

export const activityTimeShow = ({ activityTime, activityEndTime }: Activity) =>
  formatTime(activityTime, activityEndTime)

const price = (type: Code, amount: Amount) => (isFree(type) ? '免费' : `¥${fixed(amount)}/人`)

/** "免费", "¥29.00/人" or "大人免费，小孩¥39.00/人"; empty while no fee is set. */
export function feeText(activity: Activity) {
  const { registrationFeeType, registrationFee, adultFeeType, adultFeeAmount } = activity
  if (!isFamily(activity)) return registrationFeeType ? price(registrationFeeType, registrationFee) : ''
  if (!adultFeeType) return ''
  return `大人${price(adultFeeType, adultFeeAmount)}，小孩${price(activity.childFeeType, activity.childFeeAmount)}`
}

export type ActivityOwner = 'pavilion' | 'user'

/** A pavilion's activities are written through the operator API, a user's through the user API. */
export const activityApi = (owner: ActivityOwner) =>
  owner === 'pavilion' ? '/client/applet/activityWarehouse' : '/client/activityWarehouse'

export const activityIn = (reply: Reply<ActivityWarehouse>, id: string) =>
  success(reply) && reply.data ? { ...reply.data, id: reply.data.id ?? id } : undefined

/** The activity as participants see it; undefined when it can't be read. */
export const readActivity = async (id: string) =>
  activityIn(await getData<ActivityWarehouse>('/client/activityWarehouse/detail', { id }), id)

/** The activity as its organiser sees it, whoever owns it. */
export const askOwnActivity = (id: string) =>
  getData<ActivityWarehouse>('/client/applet/activityWarehouse/detail', { id })
export const readOwnActivity = async (id: string) => activityIn(await askOwnActivity(id), id)
