import { getMonthFrist, getMonthLast } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'

/** The user's standing as an inviter, a "messenger". Without `messengerName` they hold no grade. */
export type UserMessengerGrade = Sparse<{
  messengerName: string
  level: number
  /** Backgrounds of the grade card and of the title card. */
  messengerCardImageId: string
  messengerShareImageId: string
  /** Invited users. */
  shareNum: number
  /** Null at the highest grade. */
  nextLevelName: string
  /** Invitations still needed for it. */
  nextLevelNum: number
}>

export interface GradeEntry {
  id: string
  level: number
  messengerName: string
  /** The badge. */
  messengerImageId: string
  minShareUserNum: number
}

export type Invitee = Sparse<
  Record<'inviteesUserImageId' | 'inviteesUserName' | 'inviteesUserShareBookNo' | 'createTime', string>
>

export type Inviter = Sparse<{ userImage: string; userName: string; inviterNum: number; ranking: number }>

export const isReached = ({ level }: Sparse<GradeEntry>, ownLevel?: string) =>
  !!ownLevel && Number(level ?? NaN) <= Number(ownLevel)

/** The period of the honour roll: "2024-4-01 ～ 2024-4-30". */
export const lastMonthPeriod = () =>
  [getMonthFrist(0), getMonthLast(0)].map((day) => day.replace(/^(\d+)-0/, '$1-')).join(' ～ ')
