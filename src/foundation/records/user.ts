import { timeSub } from '../format/dates'

/** What the server answers to a login; kept in storage as `userMessage`. */
export interface LoginRecord {
  userId?: string
  token?: string
  sid?: string
  /** The user's public number: every link that the user shares carries it. */
  shareBookNo?: string
  nickname?: string
  nickName?: string
  userImage?: string
  mobile?: string
  email?: string
  wechatId?: string
  couponInfoResult?: RegistrationCoupon
  userJoinActivity?: JoinedTask
}

export interface RegistrationCoupon {
  name: string
  limitSmall: number
}

/** A free-centre task that the user has joined. */
export interface JoinedTask {
  id?: string
  prizeId?: string
  taskType?: string | number
  endTime?: string
}

/** The signed-in user's profile. */
export interface UserHome {
  userId?: string
  userName?: string
  nickName?: string
  userImage?: string
  mobile?: string
  email?: string
  /** 1: no membership yet, 2: a running membership, others: a lapsed one. */
  vipStatus?: number
  vipEndTime?: string
  shareNo?: number
}

/** Has a membership that has not run out. */
export const isMember = ({ vipStatus, vipEndTime }: UserHome) =>
  Number(vipStatus) === 2 && !(vipEndTime && timeSub(vipEndTime, '', 'second') < 0)
