import type { Sparse } from '@/foundation/records/sparse'
import { getData } from '@/foundation/request'
import { waitsForTurn } from '@/phone/searchTurn'
import { getStorage, removeStorage } from '@/phone/storage'
import { bluetoothProtocol, lockAtRest } from './bluetoothProtocol'
import type { BookSmartLock } from './bookSmartLock'
import { patienceOf } from './patience'

const opened = 1
const allowance = 30_000
const pollInterval = 1000

/** Reads a lock's record as a reader and opens its door; true when the lock confirms. */
export async function openDoor(smartLockId: string, signal: AbortSignal): Promise<boolean> {
  const reply = await getData<BookSmartLock>('/client/bookSmartLock/detail', { id: smartLockId })
  return !!reply.data && !signal.aborted && openLock(reply.data, signal)
}

type LockKeys = Sparse<
  Pick<BookSmartLock, 'lockMacAddress' | 'lockMacPassword' | 'lockMacSecret' | 'bookLattices'>
>

/** Opens a lock whose record the caller has read; true when it confirms in time. Call `closeLock` afterwards. */
export async function openLock(lock: LockKeys, signal: AbortSignal): Promise<boolean> {
  removeStorage('openLockStatus')
  const [latticeCode = ''] = (lock.bookLattices ?? '').split(',')
  bluetoothProtocol(lock.lockMacAddress, lock.lockMacPassword, lock.lockMacSecret, 'open', latticeCode)
  return (await lockStatus(signal)) === opened
}

/** Polls `openLockStatus` until it is written, the exchange ends or the time is up. */
async function lockStatus(signal: AbortSignal): Promise<number | undefined> {
  const { pause } = patienceOf(signal)
  let ended = false
  void lockAtRest().then(() => (ended = true))
  try {
    // A search that waits for its turn takes none of the lock's time.
    for (let waited = 0; waited < allowance; waited += waitsForTurn() ? 0 : pollInterval) {
      await pause(pollInterval)
      const status = getStorage('openLockStatus')
      if (status !== undefined || ended) return status
    }
  } catch {
    // Aborted by the caller.
  } finally {
    removeStorage('openLockStatus')
  }
}
