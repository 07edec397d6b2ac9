import { isFamily } from '@/activities/shared/activityCodes'
import { signInStatus } from '@/activities/shared/registrationStatus'
import { fits } from '../framework/filters'
import { get, post } from '../framework/routes'
import { spreadsheet } from '../framework/spreadsheet'
import { timeText } from '../framework/time'
import { organisedActivity, registrationsOf } from './activities'

get('/client/applet/activityRegistration/query', (call) => {
  const { db, fields } = call
  const { id } = organisedActivity(call, fields.activityId)
  return registrationsOf(db, id)
    .filter((row) => fits(fields.registrationStatus, row.registrationStatus))
    .map((row) => {
      const { userName, userImage, shareBookNo } = db.users.find(({ userId }) => userId === row.userId) ?? {}
      return { ...row, userName, userImage, shareBookNo }
    })
})

post('/client/applet/activityRegistration/updateRegistrationStatus', (call) => {
  const { activityId, signInSuccessIds, signInFailIds } = call.fields
  for (const row of registrationsOf(call.db, organisedActivity(call, activityId).id, 'registered')) {
    if (signInSuccessIds.split(',').includes(row.id))
      Object.assign(row, { signInStatus: signInStatus.done, signInTime: row.signInTime || timeText() })
    else if (signInFailIds.split(',').includes(row.id))
      Object.assign(row, { signInStatus: signInStatus.absent, signInTime: '' })
  }
})

const stateNames = { 1: '已报名', 2: '候补中', 3: '候补待确认', 4: '已取消' }
const signInNames = { 1: '无需签到', 2: '未签到', 3: '已签到' }

get('/client/applet/activityRegistration/activityRegistrationInfoDownLoad', (call) => {
  const activity = organisedActivity(call, call.fields.activityId)
  const questions = ([1, 2, 3, 4, 5] as const).filter((number) => activity[`registrationKey${number}`])
  const family = isFamily(activity)
  return spreadsheet([
    [
      '姓名',
      '手机号',
      ...(family ? ['大人数量', '孩子数量'] : []),
      ...questions.map((number) => activity[`registrationKey${number}`]),
      '报名状态',
      '报名时间',
      '签到状态',
      '签到时间',
      '取消原因',
    ],
    ...registrationsOf(call.db, activity.id).map((row) => [
      row.realName,
      row.contactPhone,
      ...(family ? [row.adultCount ?? 0, row.childCount ?? 0] : []),
      ...questions.map((number) => row[`registrationValue${number}`]),
      stateNames[row.registrationStatus],
      row.createTime,
      signInNames[row.signInStatus],
      row.signInTime,
      row.cancelReason,
    ]),
  ])
})
