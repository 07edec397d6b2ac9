import { hasRegistration, isFamily } from '@/activities/shared/activityCodes'
import { isActivityIn } from '@/activities/shared/activityStatus'
import { cancelTypes, registrationStatus, signInStatus } from '@/activities/shared/registrationStatus'
import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { timeOf, timeText } from '../framework/time'
import { showcaseId, type Showcase } from './activities'

declare module '../framework/records' {
  interface Db {
    /** In the order in which they were made, which is the order of the waiting list. */
    activityRegistrations: ActivityRegistration[]
  }
}

export interface ActivityRegistration {
  id: string
  activityId: string
  userId: string
  realName: string
  contactPhone: string
  registrationGroupCount: number
  adultCount: number | null
  childCount: number | null
  registrationValue1: string
  registrationValue2: string
  registrationValue3: string
  registrationValue4: string
  registrationValue5: string
  inviterUserId: string
  /** See `registrationStatus`. */
  registrationStatus: 1 | 2 | 3 | 4
  waitSuccessTime: string
  /** See `cancelTypes`. */
  cancelType: 1 | 2 | 3 | null
  cancelReason: string
  /** See `signInStatus`. */
  signInStatus: 1 | 2 | 3
  signInTime: string
  createTime: string
}

export const newRegistration = (
  given: Partial<ActivityRegistration> & Pick<ActivityRegistration, 'activityId' | 'userId'>,
): ActivityRegistration => ({
  id: newId('BM'),
  realName: '',
  contactPhone: '',
  registrationGroupCount: 1,
  adultCount: null,
  childCount: null,
  registrationValue1: '',
  registrationValue2: '',
  registrationValue3: '',
  registrationValue4: '',
  registrationValue5: '',
  inviterUserId: '',
  registrationStatus: registrationStatus.registered,
  waitSuccessTime: '',
  cancelType: null,
  cancelReason: '',
  signInStatus: signInStatus.absent,
  signInTime: '',
  createTime: timeText(),
  ...given,
})

const realNames = '林嘉 穆青山 南晓风 何青 满玉兰 周晚 周建国 夏知秋 石小榴 江帆 苏敏 袁远'.split(' ')

/**
 * One letter for each reader, in their order: r registered, s signed in, w waiting, p promoted, c cancelled,
 * x cancelled with the activity, - not there. The first reader is in none of the other activities.
 */
const people: Partial<Record<Showcase, string>> = {
  full: 'w--rrrrrrwc',
  promoted: 'p---rrrcw',
  preparing: 'r--rrrrc',
  running: 'r--ssrsrc',
  ended: 's---sssrsr',
  summarised: 's--ssssssss',
  cancelled: 'x---xxx',
  own: '---rrrc',
  ownEnded: '----ssrs',
}

records('activityRegistrations', (db, random) => {
  const seeded = new Map(
    Object.entries(people).map(([state, letters]) => [showcaseId(state as Showcase), letters]),
  )
  return db.activities.flatMap((activity) => {
    if (isActivityIn(activity, 'draft') || !hasRegistration(activity)) return []
    const letters = seeded.get(activity.id) ?? '-----' + 'r'.repeat(random.int(2, 6))
    return [...letters].flatMap((letter, at) => {
      if (letter === '-') return []
      const { userId, mobile } = db.users[at]!
      const [adultCount, childCount] = [random.int(1, 2), random.int(1, 2)]
      const states: Record<string, Partial<ActivityRegistration>> = {
        s: {
          signInStatus: signInStatus.done,
          signInTime: timeText(timeOf(activity.activityTime) - random.int(30, 900) * 1000),
        },
        w: { registrationStatus: registrationStatus.waiting },
        p: { registrationStatus: registrationStatus.promoted, waitSuccessTime: timeText(db.madeAt) },
        c: {
          registrationStatus: registrationStatus.cancelled,
          cancelType: cancelTypes.user,
          cancelReason: '临时有事，去不了了',
        },
        x: { registrationStatus: registrationStatus.cancelled, cancelType: cancelTypes.pavilion },
      }
      return newRegistration({
        id: newId('BM', random),
        activityId: activity.id,
        userId,
        realName: realNames[at],
        contactPhone: mobile,
        createTime: activity.createTime,
        ...(isFamily(activity) && {
          adultCount,
          childCount,
          registrationGroupCount: adultCount + childCount,
          registrationValue1: `${random.int(4, 9)}岁`,
        }),
        ...states[letter],
      })
    })
  })
})
