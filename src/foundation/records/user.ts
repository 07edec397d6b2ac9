import { timeSub } from '../format/dates'
import { forThisUser } from '../login/forThisUser'
import { type Reply, success, get, getData, type Flag } from '../request'
import { store } from '../store'
import { hasVip, vipStatus } from './vipStatus'

export * from './vipStatus'

/** What the server answers to a login; kept in storage as `userMessage`. */
export interface LoginRecord {
  userId?: string
  token?: string
  sid?: string
  /** The user's public number, added to every shared link as the inviter. */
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
  /** See `vipStatus`. */
  vipStatus?: number
  vipEndTime?: string
  /** The plan that is or was held. */
  vipInfoId?: string
  shareNo?: number
}

/** Has a membership that has not run out. */
export const isMember = ({ vipStatus, vipEndTime }: UserHome) =>
  hasVip({ vipStatus }) && !(vipEndTime && timeSub(vipEndTime, '', 'second') < 0)

/** Reads the signed-in user's profile. The server may still report a membership that has run out. */
export async function queryUserHome(ask: <T>(path: string) => Promise<Reply<T>> = get) {
  const reply = await ask<UserHome>('/client/userHome/query')
  const profile = reply.data
  if (profile && hasVip(profile) && !isMember(profile)) profile.vipStatus = vipStatus.lapsed
  return reply
}

/** Brings the profile in the store up to date and returns it; nothing for a visitor or after a failure. */
export async function refreshProfile() {
  if (!store.loginStatus) return
  const reply = await forThisUser(queryUserHome())
  if (!success(reply) || !reply.data) return
  store.setValue('userMessage', { ...reply.data, nickName: reply.data.userName ?? '' })
  return reply.data
}

/** Whom a search by public number finds. */
export interface FoundUser {
  userId: string
  nickname?: string | null
  userImage?: string | null
  /** 2: already a member of the current organisation. */
  joinMemberType?: number | string | null
}

/** The reply has no data when nobody has that number. */
export const queryUserByShareBookNo = (shareBookNo: string, flag?: Flag) =>
  getData<FoundUser>('/client/userHome/queryUserByShareBookNo', { shareBookNo }, flag)
