import { getData } from '@/foundation/request'
import { getStorage, removeStorage } from '@/phone/storage'
import { bluetoothProtocol, lockAtRest } from './bluetoothProtocol'
import type { BookSmartLock } from './bookSmartLock'
import { patienceOf } from './patience'

const opened = 1
const allowance = 30_000
const glance = 1000

/** Opens the door of a lock, within its time or not at all. */
export async function openDoor(smartLockId: string, signal: AbortSignal): Promise<boolean> {
  removeStorage('openLockStatus')
  const reply = await getData<BookSmartLock | null>('/client/bookSmartLock/detail', { id: smartLockId })
  if (!reply?.data || signal.aborted) return false
  const { lockMacAddress, lockMacPassword, lockMacSecret, bookLattices } = reply.data
  const [latticeCode = ''] = (bookLattices ?? '').split(',')
  bluetoothProtocol(lockMacAddress, lockMacPassword, lockMacSecret, 'open', latticeCode)
  return (await lockStatus(signal)) === opened
}

/** What the lock protocol leaves in storage, if it leaves anything in time. */
async function lockStatus(signal: AbortSignal): Promise<number | undefined> {
  const { pause } = patienceOf(signal)
  let ended = false
  void lockAtRest().then(() => (ended = true))
  try {
    for (let waited = 0; waited < allowance; waited += glance) {
      await pause(glance)
      const status = getStorage<number>('openLockStatus')
      if (status !== undefined || ended) return status
    }
  } catch {
    // The wait was given up.
  } finally {
    removeStorage('openLockStatus')
  }
}
