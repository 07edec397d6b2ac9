import { getData, success } from '../request'
import { store } from '../store'
import { getStorage } from '@/phone/storage'

/** Another reader, and how the signed-in one stands to them. */
export interface FollowUser {
  userId: string
  userImage?: string
  nickName?: string
  /** Some lists call the name so. */
  nickname?: string
  /** 0 not at all, 1 follows them, 2 is followed by them, 3 both */
  followStatus?: number | string
}

export const isFollowed = (followStatus: unknown) => [1, 3].includes(Number(followStatus))

/** Resolves with whether it was done. */
export const addFollow = async (beFollowUserId: string) =>
  success(await getData('/client/userFollow/addFollow', { beFollowUserId }))

export const removeFollow = async (beFollowUserId: string) =>
  success(await getData('/client/userFollow/removeFollow', { beFollowUserId }))

/** Empty for a guest, whatever an earlier login has left in storage. */
export const signedInUserId = () =>
  store.loginStatus ? String(getStorage('userId') || getStorage('userMessage')?.userId || '') : ''
