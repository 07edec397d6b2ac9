// @vitest-environment happy-dom
import { createApp, ref } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { door, type LatticeGroup } from './latticeGroups'
import { openDoor } from './openDoor'
import { useDoors } from './useDoors'

vi.mock('./openDoor', () => ({ openDoor: vi.fn() }))
vi.mock('./bluetoothProtocol', () => ({ closeLock: vi.fn(async () => undefined) }))

afterEach(() => vi.useRealTimers())

it('goes from door to door, past one that fails, and stops when the page is left', async () => {
  vi.useFakeTimers()
  const orderList = ref(
    ['a', '', 'b', 'c'].map((smartLockId, index): LatticeGroup => ({
      bookLatticeId: String(index),
      bookLatticeIdLast: '',
      smartLockId,
      isOpenDoor: smartLockId ? door.closed : door.none,
      children: [],
    })),
  )
  const states = () => orderList.value.map(({ isOpenDoor }) => isOpenDoor)
  let doors!: ReturnType<typeof useDoors>
  const app = createApp({ setup: () => ((doors = useDoors(orderList)), () => null) })
  app.mount(document.createElement('div'))

  vi.mocked(openDoor).mockImplementation(async (lock) => lock !== 'b')
  void doors.openDoors()
  await vi.advanceTimersByTimeAsync(6000)
  expect(states()).toEqual([door.opened, door.none, door.failed, door.opened])
  expect(doors).toMatchObject({ isOpenSmartLock: true, modalshow: true })

  doors.modalshow = false
  void doors.openDoors()
  await vi.advanceTimersByTimeAsync(1000)
  app.unmount()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(openDoor).toHaveBeenCalledTimes(4)
  expect(doors.modalshow).toBe(false)
})
