import { activityOwnerTypes, hasRegistration, summaryStatus } from '@/activities/shared/activityCodes'
import { activityStatus, isActivityIn } from '@/activities/shared/activityStatus'
import { cancelTypes } from '@/activities/shared/registrationStatus'
import { isAmong } from '../framework/filters'
import { newId } from '../framework/ids'
import { get, paged, post, refuse, remove, type Call } from '../framework/routes'
import { timeText } from '../framework/time'
import { keeperOf } from '../management/keepers'
import type { ActivityWarehouse } from '../records/activities'
import {
  activitiesOf,
  activityView,
  dropRegistrations,
  organisedActivity,
  publishedActivity,
  registrationsOf,
} from './activities'
import { payOrganiser } from './orderWarehouseActivity'

type Fields = Call['fields']

function within(range = '', moment: string) {
  const [from, to] = range.split('_')
  return (!from || moment >= from) && (!to || moment <= to)
}

/** `statusType` 1 is everything published, 2 what takes no more registrations and hasn't begun. */
function isOfType(activity: ActivityWarehouse, statusType?: string) {
  if (statusType === '1') return !isActivityIn(activity, 'draft')
  if (statusType !== '2') return true
  const takesNoMore =
    isActivityIn(activity, 'signUpOver') || (isActivityIn(activity, 'open') && !hasRegistration(activity))
  return takesNoMore && activity.activityTime > timeText()
}

const matches = (activity: ActivityWarehouse, fields: Fields) =>
  isOfType(activity, fields.statusType) &&
  isAmong(fields.statusArr || fields.status, activity.status) &&
  isAmong(fields.registrationFormArr, activity.registrationForm) &&
  within(fields.registrationDeadlines, activity.registrationDeadline) &&
  within(fields.activityTimes, activity.activityTime) &&
  within(fields.activityEndTimes, activity.activityEndTime)

const listed = ({ db, fields }: Call, belongs: (activity: ActivityWarehouse) => boolean) =>
  paged(
    activitiesOf(db)
      .filter((activity) => belongs(activity) && matches(activity, fields))
      .map((activity) => activityView(db, activity)),
    fields,
  )

get('/client/activityWarehouse/query', (call) => {
  const { activityName, warehouseCode } = call.fields
  return listed(
    call,
    (activity) =>
      !isActivityIn(activity, 'draft') &&
      activity.activityName.includes(activityName) &&
      (!warehouseCode || activity.warehouseCode === warehouseCode),
  )
})

get('/client/applet/activityWarehouse/query', (call) => {
  const { warehouseCode } = keeperOf(call.db, call.user, call.fields.warehouseCode)
  return listed(call, (activity) => activity.warehouseCode === warehouseCode)
})

get('/client/activityWarehouse/detail', ({ db, fields }) =>
  activityView(db, publishedActivity(db, fields.id)),
)

get('/client/applet/activityWarehouse/detail', (call) =>
  activityView(call.db, organisedActivity(call, call.fields.id)),
)

get(
  '/client/applet/activityWarehouse/queryRegistrationCount',
  (call) =>
    registrationsOf(call.db, organisedActivity(call, call.fields.id).id, 'registered', 'promoted').length,
)

const names = (text: string) => text.trim().split(/\s+/)
const texts = names(`activityName province provinceCode city cityCode county countyCode address activityTime
  activityEndTime registrationDeadline contactPhone wechatNo promotionImage coverImageId activityIntroduction
  registrationKey1 registrationKey2 registrationKey3 registrationKey4 registrationKey5`)
const locked =
  names(`registrationForm registrationFee registrationFeeType adultFeeType adultFeeAmount childFeeType
  childFeeAmount maxAdultCount maxChildCount signInType`)
const numbers = [...locked, ...names('latitude longitude activityDuration maxRegistrationCount')]
const needed =
  names(`province address activityTime activityEndTime registrationDeadline contactPhone promotionImage
  registrationForm`)

/** The settings among `sent`; an empty number is null. */
const settingsIn = (fields: Fields, sent: string[]) =>
  Object.fromEntries([
    ...texts.filter((name) => sent.includes(name)).map((name) => [name, fields[name]]),
    ...numbers
      .filter((name) => sent.includes(name))
      .map((name) => [name, fields[name] ? Number(fields[name]) : null]),
  ]) as Partial<ActivityWarehouse>

function check(activity: ActivityWarehouse) {
  if (!activity.activityName) refuse('活动名称不能为空')
  if (isActivityIn(activity, 'draft')) return
  if (needed.some((name) => !activity[name as keyof ActivityWarehouse])) refuse('活动信息不完整')
  if (
    activity.registrationDeadline > activity.activityTime ||
    activity.activityTime > activity.activityEndTime
  )
    refuse('活动时间有误')
  if (
    [activity.registrationFee, activity.adultFeeAmount, activity.childFeeAmount].some(
      (fee) => Number(fee) < 0,
    )
  )
    refuse('报名费用有误')
}

function add({ db, user, fields }: Call, ofPavilion: boolean) {
  const activityOwnerType = ofPavilion ? activityOwnerTypes.pavilion : activityOwnerTypes.user
  if (fields.activityOwnerType !== activityOwnerType) refuse('活动归属有误')
  const activity = {
    ...settingsIn(fields, [...texts, ...numbers]),
    id: newId('HD'),
    activityOwnerType,
    warehouseCode: ofPavilion ? keeperOf(db, user, fields.warehouseCode).warehouseCode : '',
    userId: user.userId,
    status: isActivityIn(fields, 'open') ? activityStatus.open : activityStatus.draft,
    summaryStatus: summaryStatus.missing,
    summaryContent: '',
    createTime: timeText(),
    updateTime: '',
  } as ActivityWarehouse
  check(activity)
  db.activities.unshift(activity)
  return { id: activity.id }
}

function update(call: Call) {
  const { db, fields } = call
  const activity = organisedActivity(call, fields.id)
  const sent = Object.keys(fields)
  const isDraft = isActivityIn(activity, 'draft')
  if (isActivityIn(activity, 'ended', 'cancelled')) refuse('活动已结束，无法修改')
  if (!isDraft && sent.some((name) => locked.includes(name))) refuse('已发布活动的报名设置不可修改')
  const changed = { ...activity, ...settingsIn(fields, sent), updateTime: timeText() }
  // A deadline that was moved into the future opens the registration again.
  if (!isDraft || isActivityIn(fields, 'open')) changed.status = activityStatus.open
  check(changed)
  if ((changed.maxRegistrationCount ?? 0) < registrationsOf(db, activity.id, 'registered', 'promoted').length)
    refuse('最多报名人数不能小于已报名人数')
  Object.assign(activity, changed)
  return { id: activity.id }
}

/** Ended by the organiser, or past its end. */
const isOver = (activity: ActivityWarehouse) =>
  isActivityIn(activity, 'ended') ||
  (isActivityIn(activity, 'signUpOver') && activity.activityEndTime < timeText())

function end(call: Call, activity: ActivityWarehouse) {
  if (!isActivityIn(activity, 'signUpOver')) return
  activity.status = activityStatus.ended
  dropRegistrations(call, registrationsOf(call.db, activity.id, 'waiting', 'promoted'), cancelTypes.noPlace)
  payOrganiser(call, activity)
}

for (const api of ['/client/applet/activityWarehouse', '/client/activityWarehouse']) {
  get(`${api}/queryManagerActivity`, (call) => {
    const { userId } = call.user
    return listed(call, (activity) => !activity.warehouseCode && activity.userId === userId)
  })

  post(`${api}/add`, (call) => add(call, api.includes('applet')))
  post(`${api}/update`, update)

  post(`${api}/cancel`, (call) => {
    const activity = organisedActivity(call, call.fields.id)
    if (!isActivityIn(activity, 'open', 'signUpOver')) refuse('当前活动无法取消')
    activity.status = activityStatus.cancelled
    const current = registrationsOf(call.db, activity.id, 'registered', 'waiting', 'promoted')
    dropRegistrations(call, current, cancelTypes.pavilion)
  })

  post(`${api}/endActivity`, (call) => {
    const activity = organisedActivity(call, call.fields.id)
    if (!isActivityIn(activity, 'signUpOver')) refuse('当前活动无法结束')
    end(call, activity)
  })

  post(`${api}/delete`, (call) => {
    const activity = organisedActivity(call, call.fields.id)
    if (!isActivityIn(activity, 'draft', 'cancelled') && !isOver(activity)) refuse('进行中的活动无法删除')
    end(call, activity)
    remove(call.db.activities, activity)
    call.db.activityRegistrations = call.db.activityRegistrations.filter(
      (row) => row.activityId !== activity.id,
    )
  })
}

post('/client/applet/activityWarehouse/submitSummary', (call) => {
  const activity = organisedActivity(call, call.fields.id)
  if (!isOver(activity)) refuse('活动结束后才能上传总结')
  end(call, activity)
  Object.assign(activity, {
    summaryStatus: summaryStatus.submitted,
    summaryContent: call.fields.summaryContent,
  })
})
