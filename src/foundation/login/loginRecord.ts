import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { forgetFormerUser } from './forgetUser'
import { getShareData } from './loginState'
import { loginTypes, type LoginType } from './loginTypes'
import { postJson, success } from '../request'
import { forgetInvitationCode } from '../share/shareCode'
import { store } from '../store'
import type { LoginRecord } from '../records/user'

export * from './loginTypes'

export interface Identity {
  /** A phone number, or WeChat's authorisation code. */
  accounts?: string
  /** The SMS code. */
  authData?: string
  /** Apple's identity token. */
  identifyToken?: string
}

/** Logs in and saves the session. "unbound": the Apple ID has no account yet. "refused": the error has been toasted. */
export async function login(loginType: LoginType, identity: Identity): Promise<'in' | 'unbound' | 'refused'> {
  const reply = await postJson<LoginRecord>('/client/login', {
    loginType,
    loginSource: loginType === loginTypes.apple ? 4 : 3,
    ...identity,
    inviterShareBookNo: store.inviterShareBookNo,
    prizeId: store.freeid,
    vipDiscountCode: store.sceneCode,
    registerWarehouseCode: getStorage('registerWarehouseCode') ?? '',
  })
  const record = reply.data
  if (loginType === loginTypes.apple && record && !record.userId) return 'unbound'
  if (!success(reply) || !record?.userId) return 'refused'
  // The referring pavilion is kept until a login succeeds.
  removeStorage('registerWarehouseCode')
  keepLogin(record, loginType)
  return 'in'
}

/** Saves the session to the store and to storage. */
function keepLogin(answer: LoginRecord, loginType: LoginType) {
  const record = answer.nickname ? { ...answer, nickName: answer.nickname } : answer
  forgetFormerUser(record.userId)
  if (record.couponInfoResult) store.setValue('couponInfoResult', record.couponInfoResult)
  if (record.userJoinActivity && loginType !== loginTypes.apple)
    store.setValue('userJoinActivity', record.userJoinActivity)
  forgetInvitationCode()
  store.setValue('userInfo', record)
  store.setValue('loginStatus', true)
  setStorage('sid', record.sid)
  setStorage('loginType', loginType)
  setStorage('token', record.token)
  setStorage('userId', record.userId)
  setStorage('userMessage', record)
  void getShareData()
}

/** Restores the saved session at startup. */
export function restoreLogin() {
  const record = getStorage('userMessage')
  const known = !!record && !!getStorage('token')
  if (known) store.setValue('userInfo', record)
  store.setValue('loginStatus', known)
}
