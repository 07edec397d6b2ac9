// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { LEFT_OFF } from '@/phone/position'
import { setAppInFront } from '@/runtime/appEvents'
import { setStorage } from '@/phone/storage'
import { mayLocate, opensetting, renewPosition, requestLocation } from './location'

const phone = vi.hoisted(() => ({ platform: 'web', state: '' as string | number, done: [] as string[] }))
vi.mock('@/phone/platform', () => ({
  isNative: false,
  get platform() {
    return phone.platform
  },
}))
vi.mock('@/phone/native/phoneAccess', () => ({
  phoneAccess: {
    isGranted: async () => ({ granted: phone.state === 'allowed' }),
    request: async () => ({ answer: phone.state === 'allowed' ? 'granted' : phone.state }),
    status: async () => ({ status: phone.state }),
    locationServicesOn: async () => ({ on: true }),
    openAppSettings: async () => void phone.done.push('settings'),
  },
}))
vi.mock('@/phone/position', async (original) => ({
  ...(await original<object>()),
  currentPosition: async () => phone.done.push('question') && { code: LEFT_OFF, message: '' },
}))
vi.mock('@/runtime/overlays', () => ({
  showToast: (text: string) => phone.done.push(text),
  showModal: async ({ title }: { title: string }) => void phone.done.push(title),
}))
vi.mock('@/runtime/pages', () => ({}))

beforeEach(() => {
  const query = async () => ({ state: phone.state })
  Object.defineProperty(navigator, 'permissions', { value: { query }, configurable: true })
})

const hint = '请在系统设置中开启定位权限'
test.each([
  // The system, what it says, whether locating is allowed, the answer to asking, what that shows, where the way leads.
  ['iPhone, never asked', 'ios', 0, false, 1, [], ['question', hint]],
  ['iPhone, allowed', 'ios', 4, true, 1, [], []],
  ['iPhone, refused', 'ios', 2, false, 0, [], ['settings']],
  ['iPhone, restricted', 'ios', 1, false, 1, [], ['settings']],
  ['Android, allowed', 'android', 'allowed', true, 1, [], []],
  ['Android, refused once', 'android', 'refused', false, 0, [], ['settings']],
  ['Android, refused for good', 'android', 'refusedForGood', false, -1, ['定位服务未授权'], ['settings']],
  ['browser, never asked', 'web', 'prompt', false, 1, [], ['question', hint]],
  ['browser, allowed', 'web', 'granted', true, 1, [], []],
  ['browser, refused', 'web', 'denied', false, 1, [], [hint]],
])('the position on %s', async (_, platform, state, allowed, answer, shown, way) => {
  Object.assign(phone, { platform, state, done: [] })
  expect(await mayLocate()).toBe(allowed)
  expect(phone.done).toEqual([])
  expect(await requestLocation()).toBe(answer)
  expect(phone.done).toEqual(shown)

  phone.done = []
  const back = opensetting()
  await vi.waitFor(() => expect(phone.done).toEqual(way))
  setAppInFront(false)
  setAppInFront(true)
  expect(await back).toBe(allowed)
})

test('who leaves off what Android wants to switch on isn’t asked at each return', async () => {
  Object.assign(phone, { platform: 'android', state: 'allowed', done: [] })
  setStorage('userPosition', { latitude: 36.66, longitude: 117.03 })
  await renewPosition()
  await renewPosition()
  expect(phone.done).toEqual(['question'])
})
