// @vitest-environment happy-dom
import { createApp, ref, type Ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { onReturn } from '@/foundation/async/onReturn'
import { notice } from '@/runtime/overlays'
import { door, type LatticeGroup } from './latticeGroups'
import { openDoor } from './openDoor'
import { useDoors, type Doors } from './useDoors'

vi.mock('./openDoor', () => ({ openDoor: vi.fn() }))
vi.mock('@/foundation/async/onReturn', () => ({ onReturn: vi.fn() }))
vi.mock('@/runtime/pages', async (original) => ({
  ...(await original<object>()),
  usePage: () => ({ visible: true }),
}))
vi.mock('./bluetoothProtocol', () => ({ closeLock: vi.fn(async () => undefined) }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const shelf = (locks: string[]) =>
  ref(
    locks.map((smartLockId, index): LatticeGroup => ({
      bookLatticeId: String(index),
      bookLatticeIdLast: '',
      smartLockId,
      isOpenDoor: smartLockId ? door.closed : door.none,
      children: [],
    })),
  )

type End = string | undefined

function visit(orderList: Ref<LatticeGroup[]>, errand: string, readEnd = async (): Promise<End> => '') {
  let doors!: Doors
  const app = createApp({ setup: () => ((doors = useDoors(orderList, errand, readEnd)), () => null) })
  app.mount(document.createElement('div'))
  return { doors, leave: () => app.unmount() }
}

it('goes from door to door, past one that fails, and stops when the page is left', async () => {
  const orderList = shelf(['a', '', 'b', 'c'])
  const { doors, leave } = visit(orderList, 'take:1')
  vi.mocked(openDoor).mockImplementation(async (lock) => lock !== 'b')
  void doors.openDoors()
  await vi.advanceTimersByTimeAsync(6000)
  const states = orderList.value.map(({ isOpenDoor }) => isOpenDoor)
  expect(states).toEqual([door.opened, door.none, door.failed, door.opened])
  expect(doors).toMatchObject({ isOpenSmartLock: true, modalshow: true })

  doors.modalshow = false
  vi.mocked(openDoor).mockClear()
  void doors.openDoors()
  await vi.advanceTimersByTimeAsync(1000)
  leave()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(openDoor).toHaveBeenCalledOnce()
  expect(doors.modalshow).toBe(false)
})

it.each([
  [['stuck'], false],
  [['stuck', 'stuck too'], false],
  [['stuck', ''], true],
])('asks about the books behind %j only if they can be reached: %s', async (locks, asks) => {
  const { doors } = visit(shelf(locks), 'take:2')
  vi.mocked(openDoor).mockResolvedValue(false)
  void doors.openDoors()
  await vi.advanceTimersByTimeAsync(6000)
  expect(doors).toMatchObject({ isOpenSmartLock: true, modalshow: asks, reached: asks })
})

it('remembers an opened door for its order until the reader has confirmed', async () => {
  const first = visit(shelf(['a', 'b']), 'take:3')
  vi.mocked(openDoor).mockResolvedValue(true)
  void first.doors.openDoors()
  await vi.advanceTimersByTimeAsync(2000)
  first.leave()

  const isOpen = (errand: string) => visit(shelf(['a', 'b']), errand).doors.isOpenSmartLock
  expect([isOpen('take:3'), isOpen('take:4')]).toEqual([true, false])
  visit(shelf(['a', 'b']), 'take:3').doors.forget()
  expect(isOpen('take:3')).toBe(false)
})

const unanswered = new Promise<End>(() => undefined)

it.each<[string, opened: boolean, End | typeof unanswered]>([
  ['goes on', true, ''],
  ['was cancelled', false, '已取消'],
  ['can’t be read', true, undefined],
  ['nobody answers for', true, unanswered],
])('after a long absence, for an order that %s, a door opens: %s', async (_case, opened, end) => {
  const { doors } = visit(shelf(['a']), 'take:5', async () => end)
  void vi.mocked(onReturn).mock.lastCall![0]()
  await vi.advanceTimersByTimeAsync(0)
  vi.mocked(openDoor).mockClear()
  void doors.openDoors()
  expect(openDoor).toHaveBeenCalledTimes(opened ? 1 : 0)
  expect(notice.value?.text).toBe(opened ? undefined : '订单已取消')
  await vi.advanceTimersByTimeAsync(5000)
})

it('turns back from a door when only the second try tells that the order has ended', async () => {
  const readEnd = vi.fn(async (): Promise<End> => undefined)
  const { doors } = visit(shelf(['a', 'b']), 'take:6', readEnd)
  await vi.mocked(onReturn).mock.lastCall![0]()
  readEnd.mockResolvedValue('已取消')
  vi.mocked(openDoor).mockClear()
  vi.mocked(openDoor).mockImplementation(async (_lock, { aborted }) => !aborted)
  void doors.openDoors()
  await vi.advanceTimersByTimeAsync(5000)
  expect(openDoor).toHaveBeenCalledOnce()
  expect(vi.mocked(openDoor).mock.lastCall![1].aborted).toBe(true)
  expect(doors).toMatchObject({ isOpenDoorState: false, modalshow: false })
})
