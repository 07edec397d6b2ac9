import type { Code } from '@/foundation/status/orderStates'
import type { ActivityWarehouse } from './activity'

type Activity = Omit<ActivityWarehouse, 'id'>

export const activityOwnerTypes = { pavilion: '1', user: '2' } as const

export const belongsToPavilion = ({ activityOwnerType }: Activity) =>
  String(activityOwnerType) === activityOwnerTypes.pavilion

export const hasRegistration = ({ registrationForm }: Activity) => Number(registrationForm) !== 3
export const isIndividual = ({ registrationForm }: Activity) => Number(registrationForm) === 1
export const isFamily = ({ registrationForm }: Activity) => Number(registrationForm) === 2
export const signsInOnSite = ({ signInType }: Activity) => Number(signInType) === 1
export const hasSignIn = (activity: Activity) => signsInOnSite(activity) && hasRegistration(activity)

/** Whether the organiser has submitted a summary. */
export const summaryStatus = { missing: 1, submitted: 2 } as const

export const lacksSummary = (activity: Activity) => Number(activity.summaryStatus) === summaryStatus.missing
export const hasSummary = (activity: Activity) => Number(activity.summaryStatus) === summaryStatus.submitted

export const feeTypes = { free: 1, charged: 2 } as const

/** Of a fee's type. One that hasn't been chosen yet is neither. */
export const isFree = (feeType: Code) => Number(feeType) === feeTypes.free
export const isCharged = (feeType: Code) => Number(feeType) === feeTypes.charged
