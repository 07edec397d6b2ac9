import { closeBluetooth } from '@/phone/bluetooth'
import { hideLoading } from '@/runtime/overlays'
import { exchange, showWaiting } from './exchange'
import { hexOfList, type LockCommand } from './frames'

type Field = string | null | undefined

let running: AbortController | undefined
let last = Promise.resolve()

/**
 * Finds a lock nearby and sends it a command, using the address, password and key of its record. It shows its own
 * progress and failures, and leaves the outcome in storage: `openLockStatus` (1 opened, 2 failed) and `electricity`
 * (percent); `openLock` waits for the first. There is one radio, so a new call replaces a running one.
 */
export function bluetoothProtocol(
  mac: Field,
  pword: Field,
  lockMacSecret: Field,
  type: LockCommand,
  latticeCode: string,
) {
  const order = {
    mac: mac ?? '',
    password: hexOfList(pword ?? ''),
    key: hexOfList(lockMacSecret ?? ''),
    command: type,
    latticeCode,
  }
  running?.abort()
  const own = (running = new AbortController())
  showWaiting(type)
  last = last.then(async () => {
    if (!own.signal.aborted) await exchange(order, own.signal)
    if (running === own) running = undefined
  })
}

/** Resolves when the current exchange has ended; nothing is written to storage after that. */
export const lockAtRest = () => last

/** Aborts the current exchange, removes its loading overlay and closes the adapter. */
export async function closeLock() {
  if (running) hideLoading()
  running?.abort()
  await last
  await closeBluetooth()
}
