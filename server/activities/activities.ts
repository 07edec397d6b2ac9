import { activityStatus, isActivityIn } from '@/activities/shared/activityStatus'
import {
  isRegistrationIn,
  registrationStatus,
  type RegistrationStatus,
} from '@/activities/shared/registrationStatus'
import type { Db } from '../framework/records'
import { refuse, type Call } from '../framework/routes'
import { timeText } from '../framework/time'
import { isKeeperOf } from '../management/keepers'
import type { ActivityWarehouse } from '../records/activities'
import type { ActivityRegistration } from '../records/activityRegistrations'
import { pavilionOf } from '../records/pavilions'
import { faceOf } from '../records/users'

/** All activities, after the clock has closed the registrations whose deadline has passed. */
export function activitiesOf(db: Db) {
  const now = timeText()
  for (const activity of db.activities)
    if (isActivityIn(activity, 'open') && activity.registrationDeadline < now)
      activity.status = activityStatus.signUpOver
  return db.activities
}

/** An activity that participants can see. */
export const publishedActivity = (db: Db, id: string) =>
  activitiesOf(db).find((activity) => activity.id === id && !isActivityIn(activity, 'draft')) ??
  refuse('活动不存在')

/** An activity that the caller organises, as its pavilion's keeper or as its owner. */
export function organisedActivity({ db, user }: Call, id: string) {
  const activity = activitiesOf(db).find((one) => one.id === id) ?? refuse('活动不存在')
  const allowed = activity.warehouseCode
    ? isKeeperOf(user, activity.warehouseCode)
    : activity.userId === user.userId
  return allowed ? activity : refuse('您没有该活动的管理权限')
}

/** An activity as it is answered. */
export const activityView = (db: Db, { userId, ...activity }: ActivityWarehouse) => ({
  ...activity,
  warehouseName: pavilionOf(db, activity.warehouseCode)?.warehouse ?? '',
  publisherName: faceOf(db, userId).userName,
})

/** An activity's registrations, in the given states or in any. */
export const registrationsOf = (db: Db, activityId: string, ...states: RegistrationStatus[]) =>
  db.activityRegistrations.filter(
    (row) => row.activityId === activityId && (!states.length || isRegistrationIn(row, ...states)),
  )

type Dropped = (call: Call, registration: ActivityRegistration) => void
const listeners: Dropped[] = []

/** Runs for each registration that falls away because its activity is cancelled or ends: the place for a refund. */
export const onRegistrationDropped = (listener: Dropped) => void listeners.push(listener)

export function dropRegistrations(
  call: Call,
  rows: ActivityRegistration[],
  cancelType: ActivityRegistration['cancelType'],
) {
  for (const row of rows) {
    Object.assign(row, { registrationStatus: registrationStatus.cancelled, cancelType })
    for (const listener of listeners) listener(call, row)
  }
}
