import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { settings } from '@/foundation/settings'
import { fetchWithin } from '@/phone/network'
import { getStorage, setStorage } from '@/phone/storage'
import { cameraCloud } from './cameraCloud'
import { readCameraCode } from './cameraInfo'

vi.mock('@/phone/network', () => ({ fetchWithin: vi.fn() }))
vi.mock('@/phone/storage', () => ({ getStorage: vi.fn(), setStorage: vi.fn(), removeStorage: vi.fn() }))

const now = 1_000_000
const token = { code: 200, data: { accessToken: 'new', expireTime: 7200 } }
const online = { code: '200', data: { status: 1 } }
const expired = { code: '10002', msg: '已过期' }

function check(expireTime: number, ...replies: unknown[]) {
  vi.mocked(getStorage).mockReturnValue({ accessToken: 'old', expireTime })
  for (const reply of replies) {
    if (reply instanceof Error) vi.mocked(fetchWithin).mockRejectedValueOnce(reply)
    else
      vi.mocked(fetchWithin).mockResolvedValueOnce(reply instanceof Response ? reply : Response.json(reply))
  }
  return cameraCloud('C1').checkDeviceOnline()
}

const sentTokens = () =>
  vi
    .mocked(fetchWithin)
    .mock.calls.map(([, , options]) => new URLSearchParams(`${options?.body}`).get('accessToken'))

beforeEach(() => {
  vi.resetAllMocks()
  vi.setSystemTime(now)
})

it('uses a token until its last millisecond', async () => {
  expect(await check(now + 1, { code: 200, data: { status: 0 } })).toBe(false)
  expect(await check(now, token, online)).toBe(true)
  expect(sentTokens()).toEqual(['old', null, 'new'])
  expect(setStorage).toHaveBeenCalledWith('ezviz_token', { accessToken: 'new', expireTime: now + 3_600_000 })
})

it('tells our own server who asks, and never the camera cloud', async () => {
  await check(now + 1, online)
  settings.cameraCloudHost = 'https://cloud.test'
  onTestFinished(() => void (settings.cameraCloudHost = settings.api))
  await check(now + 1, online)
  const named = vi
    .mocked(fetchWithin)
    .mock.calls.map(([, , options]) => new Headers(options?.headers).has('authorization'))
  expect(named).toEqual([true, false])
})

it('renews a token that the cloud no longer takes, but only once', async () => {
  await expect(check(now + 1, expired, token, expired)).rejects.toThrow('已过期')
  expect(sentTokens()).toEqual(['old', null, 'new'])
})

it.each<[unknown[], string]>([
  [[new TypeError('Failed to fetch')], '网络请求失败，请稍后重试'],
  [[Response.json(token, { status: 500 })], '监控服务请求失败，请稍后重试'],
  [[new Response('<html>')], '监控服务返回数据异常，请稍后重试'],
  [[{ code: null }], '监控服务返回数据异常，请稍后重试'],
  [[{ code: 10017, msg: '不存在' }], '获取Token失败：不存在（错误码：10017）'],
  [[{ code: 200, data: { accessToken: 'new', expireTime: 0 } }], 'Token返回数据异常，请稍后重试'],
  [[token, { code: 200, data: {} }], '设备状态返回异常，请稍后重试'],
  [[token, { code: 1 }], '查询设备状态失败'],
])('failure %# reads as it should', (replies, message) =>
  expect(check(0, ...replies)).rejects.toThrow(message),
)

it.each(['www.cam.test\rFA2046813\rQWERTY\rC6', 'CS\rFA2046813\rQWERTY\rC6'])('cuts the code %j', (text) => {
  expect(readCameraCode(text)).toEqual({ deviceSerial: 'FA2046813\r', verificationCode: 'QWERTY\r' })
})
