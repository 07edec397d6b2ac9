// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { sendLowPowerTip } from '@/foundation/device/phoneServices'
import { store } from '@/foundation/store'
import { ConnectionLost, type Bluetooth } from '@/phone/bluetooth'
import { Lock, type LockHardware } from '@/phone/desk/cabinet/lock'
import { openAppSettings } from '@/phone/permissions'
import { searchTurn } from '@/phone/searchTurn'
import { getStorage, removeStorage } from '@/phone/storage'
import { notice, showModal } from '@/runtime/overlays'
import { BlueTooth, openLock } from '../../samples/lockClients'
import { bluetoothProtocol, closeLock } from './bluetoothProtocol'
import { openLock as openAndWait } from './openDoor'

const hardware: LockHardware = {
  name: 'OK-XG70',
  address: 'A4:C1:38:00:0B:09',
  password: '10,20,255,0,7,9',
  key: '1,2,3,4,5,6,7,8,9,10,11,12,13,14,15,250',
  battery: 80,
  lattices: ['3-1FL'],
}

let lock: Lock
let radio: Bluetooth
let hangUp: () => void

vi.mock('@/phone/bluetooth', async (original) => ({
  ...(await original<typeof import('@/phone/bluetooth')>()),
  bluetooth: async () => radio,
  closeBluetooth: async () => radio.close(),
}))
vi.mock('@/runtime/overlays', async (original) => ({
  ...(await original<typeof import('@/runtime/overlays')>()),
  showModal: vi.fn(),
}))
vi.mock('@/phone/permissions', async (original) => ({
  ...(await original<typeof import('@/phone/permissions')>()),
  openAppSettings: vi.fn(),
}))
vi.mock('@/foundation/device/phoneServices', () => ({ sendLowPowerTip: vi.fn() }))

/** A radio around which stand the lock under test and one more. */
function newRadio(): Bluetooth {
  let hear: (value: Uint8Array) => void = () => undefined
  const other = new Lock({ ...hardware, name: 'OK-CT60' as 'OK-CT10N', address: 'A4:C1:38:00:0B:0A' })
  return {
    expectDevices: () => undefined,
    open: async () => true,
    close: async () => undefined,
    search: async (onFound) => {
      for (const { hardware: near, advertisement } of [other, lock])
        onFound({ deviceId: near.address, name: near.name, RSSI: -89, advertisData: advertisement })
    },
    stopSearch: async () => undefined,
    connect: async (_device, onLost) => void (hangUp = onLost),
    disconnect: async () => undefined,
    services: async () => ['00001800', '0000fee7'],
    characteristics: async () => [
      { uuid: 'writes', write: true, notify: false },
      { uuid: 'replies', write: false, notify: true },
    ],
    listen: async (_place, onValue) => void (hear = onValue),
    write: async (_place, value) => {
      const reply = lock.hear(value)
      if (reply) setTimeout(hear, 50, reply)
    },
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  lock = new Lock({ ...hardware })
  radio = newRadio()
  notice.value = undefined
  removeStorage('openLockStatus')
  removeStorage('electricity')
})

afterEach(async () => {
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  vi.clearAllMocks()
})

/** Opens the lock, by default with what its record says, and lets time pass. */
async function open(seconds = 5, { address, password, key } = lock.hardware) {
  bluetoothProtocol(address.toLowerCase(), password, key, 'open', '001-3-1FL')
  await vi.advanceTimersByTimeAsync(seconds * 1000)
  return { status: getStorage('openLockStatus'), text: notice.value?.text }
}

it.each([
  ['OK-XG70', 30, 1],
  ['OK-CT10N', 31, 0],
] as const)('opens an %s and reports a low battery (%i %%)', async (name, battery, tips) => {
  Object.assign(lock.hardware, { name, battery })
  expect(await open(3)).toEqual({ status: 1, text: '开锁成功' })
  expect(lock.open).toBe(true)
  expect(getStorage('electricity')).toBe(battery)
  expect(sendLowPowerTip).toHaveBeenCalledTimes(tips)
})

/** What a phone hears of a lock that is too far away. */
function fade() {
  const { search } = radio
  radio.search = (onFound) => search((device) => onFound({ ...device, RSSI: -90 }))
}
const refuse = () => Promise.reject(new Error('refused'))

it.each<[string, number | undefined, string, number, () => void]>([
  ['nothing in reach', 2, '未找到设备，请检查设备是否开启', 16, () => (radio.search = async () => undefined)],
  ['a lock too far away', 2, '未找到设备，请检查设备是否开启', 16, fade],
  ['no search', 2, '搜索设备失败', 1, () => (radio.search = refuse)],
  ['no connection', 2, '连接设备失败', 1, () => (radio.connect = refuse)],
  ['no services', 2, '获取服务失败', 2, () => (radio.services = refuse)],
  ['another device', 2, '未找到目标服务', 2, () => (radio.services = async () => ['00001800'])],
  ['nothing to write to', 2, '设备不支持', 2, () => (radio.characteristics = async () => [])],
  ['no replies', 2, '启用通知失败', 2, () => (radio.listen = refuse)],
  ['a stuck door', 2, '开锁失败', 3, () => (lock.jammed = true)],
  ['silence', undefined, '设备无响应，请重试', 13, () => (lock.hear = () => undefined)],
])('tells of %s', async (_what, status, text, seconds, spoil) => {
  spoil()
  expect(await open(seconds)).toEqual({ status, text })
})

it.each([
  ['too short', '1,2,3,4,5'],
  ['no bytes', '256,2,3,4,5,6'],
  ['wrong', '1,2,3,4,5,6'],
])('does not open with a password that is %s', async (_what, password) => {
  expect(await open(3, { ...hardware, password })).toEqual({ status: 2, text: '开锁失败' })
  expect(lock.open).toBe(false)
})

it.each([
  ['address', null, hardware.password, hardware.key],
  ['password', hardware.address, null, hardware.key],
  ['key', hardware.address, hardware.password, null],
])('fails and frees the screen when the record has no %s', async (_field, address, password, key) => {
  bluetoothProtocol(address, password, key, 'open', '')
  await vi.advanceTimersByTimeAsync(20_000)
  expect([getStorage('openLockStatus'), notice.value, lock.open]).toEqual([2, undefined, false])
})

it.each<[string, number | undefined, string, Bluetooth['write']]>([
  ['a write', undefined, '连接断开，请重试', () => Promise.reject(new ConnectionLost())],
  ['the wait for a reply', 2, '连接设备失败', async () => void setTimeout(hangUp, 100)],
])('cannot reconnect after a loss during %s', async (_when, status, text, write) => {
  radio.write = (...given) => {
    radio.connect = refuse
    return write(...given)
  }
  expect(await open(4)).toEqual({ status, text })
})

it('frees the screen when the caller gives up', async () => {
  radio.search = async () => undefined
  expect((await open(1)).text).toBe('开锁中...')
  await closeLock()
  expect(notice.value).toBeUndefined()
})

it('keeps an opened door opened when the battery is not told', async () => {
  const { hear } = lock
  lock.hear = (block) => (lock.open ? undefined : hear.call(lock, block))
  expect(await open(3)).toEqual({ status: 1, text: '开锁成功' })
  await vi.advanceTimersByTimeAsync(10_000)
  expect([getStorage('openLockStatus'), notice.value?.text]).toEqual([1, '设备无响应，请重试'])
})

it('keeps an opened door opened when the lock disconnects before it tells its battery', async () => {
  const { write } = radio
  radio.write = (...given) => (lock.open ? Promise.reject(new ConnectionLost()) : write(...given))
  expect(await open(3)).toEqual({ status: 1, text: '开锁成功' })
})

it('takes no silent lock for an open door', async () => {
  lock.hear = () => undefined
  const { address: lockMacAddress, password: lockMacPassword, key: lockMacSecret } = hardware
  const opened = openAndWait({ lockMacAddress, lockMacPassword, lockMacSecret }, new AbortController().signal)
  await vi.advanceTimersByTimeAsync(31_000)
  expect(await opened).toBe(false)
})

it('takes a lost connection up again, with a new token', async () => {
  const write = radio.write
  let writes = 0
  radio.write = async (...given) => {
    if (++writes === 1) throw new ConnectionLost()
    if (writes === 3) return void setTimeout(hangUp, 100)
    return write(...given)
  }
  expect((await open(8)).status).toBe(1)
  expect(lock.open).toBe(true)
})

it('gives way to the next call', async () => {
  const first = lock
  lock.hear = () => undefined
  await open(3)
  lock = new Lock({ ...hardware, name: 'OK-CT10N', address: 'A4:C1:38:00:0B:0B' })
  expect(await open(3)).toEqual({ status: 1, text: '开锁成功' })
  expect([first.open, lock.open]).toEqual([false, true])
})

it('asks for Bluetooth until it is on or the reader has had enough', async () => {
  radio.open = async () => false
  vi.mocked(showModal).mockResolvedValueOnce(true).mockResolvedValueOnce(false)
  expect(await open(1)).toEqual({ status: 2, text: '开锁失败' })
  expect(showModal).toHaveBeenCalledTimes(2)
})

it('leads a reader who has refused Bluetooth to the settings, once', async () => {
  radio.open = async () => false
  radio.obstacle = 'refused'
  vi.mocked(showModal).mockResolvedValue(true)
  expect(await open(1)).toEqual({ status: 2, text: '开锁失败' })
  const explanation = { title: '提示', content: '此功能需要蓝牙权限，请前往设置打开' }
  expect(showModal).toHaveBeenCalledExactlyOnceWith(explanation)
  expect(openAppSettings).toHaveBeenCalledOnce()
})

it.each([
  [hardware.password, 1, true],
  ['1,1,1,1,1,1', 2, false],
  [undefined, 2, false],
])(
  'the older client BlueTooth with the password %s leaves status %i',
  async (lockMacPassword, status, opened) => {
    store.setValue('kaisuoV2', !opened)
    void BlueTooth({ lockMacAddress: hardware.address, lockMacSecret: hardware.key, lockMacPassword })
    await vi.advanceTimersByTimeAsync(31_000)
    expect([getStorage('openLockStatus'), store.kaisuoV2, lock.open]).toEqual([status, opened, opened])
  },
)

it('a second call of the older client openLock takes over from the first', async () => {
  const keys = { pword: hardware.password, lockMacSecret: hardware.key }
  void openLock({ ...keys, mac: 'A4:C1:38:FF:FF:FF' })
  await vi.advanceTimersByTimeAsync(1500)
  void openLock({ ...keys, mac: hardware.address })
  await vi.advanceTimersByTimeAsync(10_000)
  expect([getStorage('openLockStatus'), lock.open]).toEqual([1, true])
})

it('a door has its whole time once the phone lets the search begin', async () => {
  const { search } = radio
  radio.search = (onFound) => searchTurn().then(() => search(onFound))
  for (let searches = 0; searches < 5; searches++) await searchTurn()
  const { address: mac, password: pword, key: lockMacSecret } = hardware
  void openLock({ mac, pword, lockMacSecret })
  await vi.advanceTimersByTimeAsync(40_000)
  expect([getStorage('openLockStatus'), lock.open]).toEqual([1, true])
})
