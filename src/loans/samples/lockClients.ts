import { store } from '@/foundation/store'
import { setStorage } from '@/phone/storage'
import { showModal } from '@/runtime/overlays'
import { closeLock } from '../shared/lock/bluetoothProtocol'
import type { BookSmartLock } from '../shared/lock/bookSmartLock'
import { openLock as openWith } from '../shared/lock/openDoor'

// The older ways to open a cabinet's lock. Both leave their result in storage `openLockStatus`: 1 opened, 2 not.

type LockRecord = Partial<Pick<BookSmartLock, 'lockMacAddress' | 'lockMacPassword' | 'lockMacSecret'>>

async function open({ lockMacAddress, lockMacPassword, lockMacSecret }: LockRecord) {
  let opened = false
  if (lockMacAddress && lockMacPassword && lockMacSecret) {
    const keys = { lockMacAddress, lockMacPassword, lockMacSecret, bookLattices: '' }
    opened = await openWith(keys, new AbortController().signal)
    await closeLock()
  } else void showModal({ title: '开锁结果', content: '开锁失败，请联系客服', showCancel: false })
  setStorage('openLockStatus', opened ? 1 : 2)
  return opened
}

/** Also reports to the store's `kaisuoV2`. */
export async function BlueTooth(lock: LockRecord) {
  store.setValue('kaisuoV2', await open(lock))
}

export async function openLock({
  mac,
  pword,
  lockMacSecret,
}: Record<'mac' | 'pword' | 'lockMacSecret', string>) {
  await open({ lockMacAddress: mac, lockMacPassword: pword, lockMacSecret })
}
