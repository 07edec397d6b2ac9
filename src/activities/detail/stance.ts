import { timezhuan } from '@/foundation/format/dates'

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
  if (registrationForm === 3 || status === 4) return 'shareOnly'
  if (status === 5) return 'cancelled'
  if (status !== 2 && status !== 3) return 'draft'
  if (signStatus === 1) return signedIn ? 'signedIn' : status === 3 ? 'attending' : 'registered'
  if (status === 3) return 'closed'
  if (signStatus === 2) return 'waiting'
  if (signStatus === 3) return 'promoted'
  return full ? 'full' : 'open'
}

const day = 86_400_000

/** Whole days from one day up, a clock below. */
export const countdownText = (left: number) =>
  left >= day ? `${Math.floor(left / day)}天` : timezhuan(Math.floor(Math.max(0, left || 0) / 1000)).join(':')
