import { store } from '@/foundation/store'
import { setStorage } from '@/phone/storage'
import { showModal } from '@/runtime/overlays'
import { closeLock } from '../shared/lock/bluetoothProtocol'
import type { BookSmartLock } from '../shared/lock/bookSmartLock'
import { openLock as openWith } from '../shared/lock/openDoor'

// The older ways to open a cabinet's lock. Both leave their result in storage `openLockStatus`: 1 opened, 2 not.

type LockRecord = Partial<Pick<BookSmartLock, 'lockMacAddress' | 'lockMacPassword' | 'lockMacSecret'>>

let running: AbortController | undefined

/** Nothing when a later call has taken over. */
async function open({ lockMacAddress, lockMacPassword, lockMacSecret }: LockRecord) {
  let opened = false
  if (lockMacAddress && lockMacPassword && lockMacSecret) {
    running?.abort()
    const { signal } = (running = new AbortController())
    opened = await openWith({ lockMacAddress, lockMacPassword, lockMacSecret, bookLattices: '' }, signal)
    if (signal.aborted) return
    await closeLock()
  } else void showModal({ title: '开锁结果', content: '开锁失败，请联系客服', showCancel: false })
  setStorage('openLockStatus', opened ? 1 : 2)
  return opened
}

/** Also reports to the store's `kaisuoV2`. */
export async function BlueTooth(lock: LockRecord) {
  const opened = await open(lock)
  if (opened !== undefined) store.setValue('kaisuoV2', opened)
}

export async function openLock({
  mac,
  pword,
  lockMacSecret,
}: Record<'mac' | 'pword' | 'lockMacSecret', string>) {
  await open({ lockMacAddress: mac, lockMacPassword: pword, lockMacSecret })
}
