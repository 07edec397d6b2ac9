import { timezhuan } from '@/foundation/format/dates'
import { activityStatus, hasRegistration } from '../shared/activity'
import { registrationStatus } from '../shared/activityRegistration'

/** Where the viewer stands with an activity; it decides the bar and the footer. */
export type Stance =
  | 'draft'
  | 'shareOnly'
  | 'cancelled'
  | 'closed'
  | 'attending'
  | 'signedIn'
  | 'open'
  | 'full'
  | 'registered'
  | 'waiting'
  | 'promoted'

export interface Standing {
  status: number
  registrationForm: number
  full: boolean
  /** The `registrationStatus` of the viewer's registration. */
  signStatus: number | null
  signedIn: boolean
}

export function stanceOf({ status, registrationForm, full, signStatus, signedIn }: Standing): Stance {
  const isSignUpOver = status === activityStatus.signUpOver
  if (!hasRegistration({ registrationForm }) || status === activityStatus.ended) return 'shareOnly'
  if (status === activityStatus.cancelled) return 'cancelled'
  if (status !== activityStatus.open && !isSignUpOver) return 'draft'
  if (signStatus === registrationStatus.registered)
    return signedIn ? 'signedIn' : isSignUpOver ? 'attending' : 'registered'
  if (isSignUpOver) return 'closed'
  if (signStatus === registrationStatus.waiting) return 'waiting'
  if (signStatus === registrationStatus.promoted) return 'promoted'
  return full ? 'full' : 'open'
}

const day = 86_400_000

/** Whole days from one day up, a clock below. */
export const countdownText = (left: number) =>
  left >= day ? `${Math.floor(left / day)}天` : timezhuan(Math.floor(Math.max(0, left || 0) / 1000)).join(':')
