import { useAction } from '@/foundation/async/useAction'
import { getData, success } from '@/foundation/request'
import { closeLock } from '@/loans/shared/lock/bluetoothProtocol'
import type { BookSmartLock } from '@/loans/shared/lock/bookSmartLock'
import { openLock } from '@/loans/shared/lock/openDoor'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { onUnload } from '@/runtime/pages'

const paths = {
  keeper: '/client/applet/bookSmartLock/detail',
  reader: '/client/bookSmartLock/detail',
}

/** A lock's record with its keys; undefined after a toast. */
export async function readLock(id: string, path: keyof typeof paths = 'keeper') {
  const reply = await getData<BookSmartLock>(paths[path], { id })
  if (success(reply) && !reply.data) showToast('未找到智能锁信息')
  return reply.data ?? undefined
}

/** Aborts, together with the exchange that is still running, when the page is left. */
export function useLockSignal() {
  const leaving = new AbortController()
  onUnload(() => {
    leaving.abort()
    return closeLock()
  })
  return leaving.signal
}

/**
 * `const openLockById = useOpenLock()`, then `openLockById(smartLockId)`: reads the record and opens the door.
 * Progress, result and failures are shown; taps are ignored meanwhile.
 */
export function useOpenLock(path: keyof typeof paths = 'keeper') {
  const signal = useLockSignal()
  return useAction(async (id: string) => {
    showLoading('开锁中')
    const lock = await readLock(id, path)
    if (lock && !signal.aborted) await openLock(lock, signal)
    else hideLoading()
  })
}
