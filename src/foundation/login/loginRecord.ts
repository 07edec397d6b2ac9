import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { getShareData } from './loginState'
import { postJson, success } from '../request'
import { store } from '../store'
import type { LoginRecord } from '../records/user'

/** 1 phone and code, 2 WeChat, 4 Apple. */
export type LoginType = 1 | 2 | 4

export interface Identity {
  /** A phone number, or the code with which WeChat vouches for the user. */
  accounts?: string
  /** The SMS code. */
  authData?: string
  /** The token with which Apple vouches for the user. */
  identifyToken?: string
}

/**
 * Logs in and keeps what the server answers. "unbound": Apple knows the user, but no account belongs to them yet.
 * "refused": the reason has been shown.
 */
export async function login(loginType: LoginType, identity: Identity): Promise<'in' | 'unbound' | 'refused'> {
  const reply = await postJson<LoginRecord | null>('/client/login', {
    loginType,
    loginSource: loginType === 4 ? 4 : 3,
    ...identity,
    inviterShareBookNo: store.inviterShareBookNo,
    prizeId: store.freeid,
    vipDiscountCode: store.sceneCode,
    registerWarehouseCode: getStorage<string>('registerWarehouseCode') ?? '',
  })
  const record = reply?.data
  if (loginType === 4 && record && !record.userId) return 'unbound'
  if (!success(reply) || !record?.userId) return 'refused'
  // Until someone has registered, the pavilion through which the visitor came stays known.
  removeStorage('registerWarehouseCode')
  keepLogin(record, loginType)
  return 'in'
}

/** Makes the user of a login record the one who uses the app, now and after a restart. */
export function keepLogin(answer: LoginRecord, loginType: LoginType) {
  const record = answer.nickname ? { ...answer, nickName: answer.nickname } : answer
  if (record.couponInfoResult) store.setValue('couponInfoResult', record.couponInfoResult)
  if (record.userJoinActivity && loginType !== 4) store.setValue('userJoinActivity', record.userJoinActivity)
  store.setValue('userInfo', record)
  store.setValue('loginStatus', true)
  setStorage('sid', record.sid)
  setStorage('loginType', loginType)
  setStorage('token', record.token)
  setStorage('userId', record.userId)
  setStorage('userMessage', record)
  void getShareData()
}

/** Brings back the login of an earlier run. */
export function restoreLogin() {
  const record = getStorage<LoginRecord>('userMessage')
  const known = !!record && !!getStorage<string>('token')
  if (known) store.setValue('userInfo', record)
  store.setValue('loginStatus', known)
}
