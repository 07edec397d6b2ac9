// @vitest-environment happy-dom
import { createApp, ref, type Ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { door, type LatticeGroup } from './latticeGroups'
import { openDoor } from './openDoor'
import { useDoors, type Doors } from './useDoors'

vi.mock('./openDoor', () => ({ openDoor: vi.fn() }))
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

function visit(orderList: Ref<LatticeGroup[]>, errand: string) {
  let doors!: Doors
  const app = createApp({ setup: () => ((doors = useDoors(orderList, errand)), () => null) })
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
