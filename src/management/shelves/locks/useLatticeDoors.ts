import { reactive } from 'vue'
import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import { bluetoothProtocol, lockAtRest } from '@/loans/shared/lock/bluetoothProtocol'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { onUnload } from '@/runtime/pages'
import { readLock, useLockSignal } from '../../common/openLock'
import type { GridCell } from './cabinetGrid'
import { codesIn } from './smartLocks'

const pauseBetweenActions = 8000

/** Opens the door of a lattice, or only reads its lock's battery. */
export function useLatticeDoors() {
  const signal = useLockSignal()
  /** Percent, by the lock's id. */
  const electricityList = reactive(new Map<string, number>())
  let electricityTimer: ReturnType<typeof setInterval> | undefined
  let takeReading: (() => void) | undefined

  function stopPoll() {
    clearInterval(electricityTimer)
    takeReading = undefined
  }
  onUnload(stopPoll)

  function pollBattery(smartLockId: string) {
    takeReading = () => {
      const electricity = getStorage('electricity')
      if (electricity === undefined) return
      stopPoll()
      electricityList.set(smartLockId, electricity)
      removeStorage('electricity')
    }
    electricityTimer = setInterval(takeReading, 1000)
  }

  /** The guard is lifted as soon as the lock has answered, so that a keeper can go from door to door. */
  async function guard() {
    const began = Date.now()
    setStorage('openLockLimit', began)
    await lockAtRest()
    if (getStorage('openLockLimit') === began) removeStorage('openLockLimit')
  }

  const open = useAction(async ({ canOpenLock, smartLockId }: GridCell, command: 'open' | 'electricity') => {
    if (Date.now() - Number(getStorage('openLockLimit')) < pauseBetweenActions)
      return showToast('请勿频繁点击', { duration: 1000, mask: true })
    if (!canOpenLock) return showToast('当前格子不是智能锁格子', { duration: 1000 })
    const lock = await underway(readLock(smartLockId))
    if (!lock || signal.aborted) return
    takeReading?.()
    stopPoll()
    // Other pages leave the level of their last lock behind.
    removeStorage('electricity')
    const [latticeCode = ''] = codesIn(lock.bookLattices)
    bluetoothProtocol(lock.lockMacAddress, lock.lockMacPassword, lock.lockMacSecret, command, latticeCode)
    pollBattery(smartLockId)
    void guard()
  })

  return { electricityList, open }
}
