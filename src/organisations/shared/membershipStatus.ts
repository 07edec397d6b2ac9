import type { Code } from '@/foundation/status/orderStates'

/** How far a user has come with joining an organisation or a members-only pavilion. */
export const membershipStatus = { inReview: 1, member: 2, rejected: 3 } as const

type Membership = { status?: Code } | null

export const isInReview = (membership?: Membership) =>
  Number(membership?.status) === membershipStatus.inReview
export const hasJoined = (membership?: Membership) => Number(membership?.status) === membershipStatus.member
