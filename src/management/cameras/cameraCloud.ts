import { authorization, encodeFields } from '@/foundation/request'
import { settings } from '@/foundation/settings'
import { fetchWithin } from '@/phone/network'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'

type Value = number | string | null

export interface CloudReply<Data = unknown> {
  code: number | string
  msg?: string | null
  data?: Data | null
}

export interface TokenCache {
  accessToken: string
  /** The moment from which the token is no longer used. */
  expireTime: number
}

/** Each 1 for yes: online, armed, encrypted. */
interface DeviceInfo {
  status?: Value
  defence?: Value
  isEncrypt?: Value
}

const noToken: TokenCache = { accessToken: '', expireTime: 0 }
const tokenExpired = 10002

export const isDone = ({ code }: CloudReply) => Number(code) === 200
const isMissing = (value: unknown) => value === undefined || value === null

/** The login tells a relay on our own server who asks; the camera cloud itself must never get it. */
const login = () => (settings.cameraCloudHost === settings.api ? authorization() : {})

/** Posts a form to the camera cloud. Resolves whatever the reply's code says. */
async function requestMonitoring<Data>(path: string, fields: object): Promise<CloudReply<Data>> {
  const response = await fetchWithin(60_000, settings.cameraCloudHost + path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded', ...login() },
    body: encodeFields(fields),
  }).catch((cause: unknown) => {
    // A web view's own words for this are English and tell the keeper nothing.
    throw new Error('网络请求失败，请稍后重试', { cause })
  })
  if (!response.ok) throw new Error('监控服务请求失败，请稍后重试')
  const reply = (await response.json().catch(() => null)) as CloudReply<Data> | null
  if (!reply || isMissing(reply.code)) throw new Error('监控服务返回数据异常，请稍后重试')
  return reply
}

export const showFailure = (error: unknown, otherwise = '监控操作失败，请稍后重试') =>
  showToast((error instanceof Error && error.message) || otherwise, { duration: 3000 })

/** One page's client for one camera. Its operations reject with a message for the keeper. */
export function cameraCloud(deviceSerial: string) {
  let tokenCache = getStorage('ezviz_token') ?? noToken

  async function getAccessToken() {
    const askedAt = Date.now()
    const account = { appKey: settings.cameraAppKey, appSecret: settings.cameraAppSecret }
    const reply = await requestMonitoring<Partial<TokenCache>>('/api/lapp/token/get', account)
    if (!isDone(reply)) throw new Error(`获取Token失败：${reply.msg ?? ''}（错误码：${reply.code}）`)
    const { accessToken, expireTime } = reply.data ?? {}
    if (!accessToken || !Number(expireTime)) throw new Error('Token返回数据异常，请稍后重试')
    // The reply names a lifetime in seconds; the token is given up an hour early.
    tokenCache = { accessToken, expireTime: askedAt + 1000 * (Number(expireTime) - 3600) }
    setStorage('ezviz_token', tokenCache)
  }

  async function ensureToken() {
    if (!tokenCache.accessToken || !(Date.now() < tokenCache.expireTime)) await getAccessToken()
    return tokenCache.accessToken
  }

  const send = async <Data>(path: string, fields: object = {}) =>
    requestMonitoring<Data>(path, { accessToken: await ensureToken(), deviceSerial, ...fields })

  const deviceInfo = () => send<DeviceInfo>('/api/lapp/device/info')

  /** An expired token is renewed once. */
  async function checkDeviceOnline(mayRenew = true): Promise<boolean> {
    const reply = await deviceInfo()
    if (isDone(reply)) {
      if (isMissing(reply.data?.status)) throw new Error('设备状态返回异常，请稍后重试')
      return Number(reply.data?.status) === 1
    }
    if (Number(reply.code) !== tokenExpired || !mayRenew) throw new Error(reply.msg || '查询设备状态失败')
    tokenCache = noToken
    removeStorage('ezviz_token')
    return checkDeviceOnline(false)
  }

  async function getDeviceConfig() {
    const reply = await deviceInfo()
    if (isDone(reply) && [reply.data?.defence, reply.data?.isEncrypt].some(isMissing))
      throw new Error('设备配置返回异常，请稍后重试')
    return reply
  }

  return {
    ensureToken,
    checkDeviceOnline,
    getDeviceConfig,
    setDeviceDefence: (isDefence: 0 | 1) => send('/api/lapp/device/defence/set', { isDefence }),
    setDeviceEncrypt: () => send('/api/lapp/device/encrypt/on'),
    setDeviceDecrypt: () => send('/api/lapp/device/encrypt/off'),
    setDeviceFlip: () => send('/api/lapp/device/ptz/mirror', { channelNo: 1, command: 2 }),
  }
}
