import type { Amount } from '@/foundation/money'
import { queryUserHome, type LoginRecord, type UserHome } from '@/foundation/records/user'
import { getData, missingLogin, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { getStorage, setStorage } from '@/phone/storage'

/** The signed-in user's profile, as the me tab and the account pages read it. */
export interface OwnProfile extends UserHome {
  shareBookNo?: string
  wechatId?: string
  nickNameUpdateType?: number | string
  /** Added from the held plan: 1 SVIP, 2 VIP, -1 without a plan; missing when the plan could not be read. */
  vipType?: number
  /** The referral title and its badge. */
  messengerName?: string
  messengerImage?: string
  loanNo?: Amount
  donationNo?: Amount
  follow?: Amount
  fans?: Amount
  coupon?: Amount
  depositFrozen?: Amount
  /** Knowledge points. */
  point?: Amount
  environmentProtectionPoint?: Amount
}

/** The profile; "visitor" when the server knows of no login, undefined when it could not be read. */
export async function queryOwnProfile(): Promise<OwnProfile | 'visitor' | undefined> {
  const reply = await queryUserHome((path) => getData(path, {}, 'wutip'))
  if (reply.resultCode === missingLogin.resultCode) return 'visitor'
  return (success(reply) && reply.data) || undefined
}

export async function queryVipType({ vipInfoId }: OwnProfile) {
  if (!vipInfoId) return -1
  const asked = { pageFlag: false, id: vipInfoId }
  const reply = await getData<{ vipType?: number | string }>('/client/vipInfo/detail', asked)
  return Number(reply.data?.vipType) || undefined
}

export const planName = (vipType = 0) => ({ 1: 'SVIP', 2: 'VIP' })[vipType]

/** A pencil beside the name says so. */
export const isAskedForName = (profile?: OwnProfile) => Number(profile?.nickNameUpdateType) === 1

/** A name that the server made up at registration. */
export const hasDefaultName = ({ userName }: OwnProfile) => !!userName?.includes('书友')

/** What the login record takes over from the profile, which another phone may have changed. */
export const recordFrom = ({ userName, mobile, userImage, email }: OwnProfile): LoginRecord => ({
  nickName: userName,
  mobile,
  userImage,
  email,
})

/** Updates the login record, which posters and shares read. */
export function patchLoginRecord(changed: LoginRecord) {
  const record = getStorage('userMessage')
  if (!record) return
  setStorage('userMessage', { ...record, ...changed })
  store.setValue('userInfo', { ...record, ...changed })
}
