import { closeBluetooth } from '@/phone/bluetooth'
import { exchange, showWaiting } from './exchange'
import { hexOfList, type LockCommand } from './frames'

let running: AbortController | undefined
let last = Promise.resolve()

/**
 * Finds a cabinet's lock nearby and gives it a command, with the address, password and key of its record. The reader
 * is told how it goes; whoever waits for the outcome finds it in storage: `openLockStatus` (1 opened, 2 failed) and
 * `electricity` (percent), see `lockResult`. There is one radio: a new call takes the place of a running one.
 */
export function bluetoothProtocol(
  mac: string,
  pword: string,
  lockMacSecret: string,
  type: LockCommand,
  latticeCode: string,
) {
  running?.abort()
  const { signal } = (running = new AbortController())
  showWaiting(type)
  const order = {
    mac,
    password: hexOfList(pword),
    key: hexOfList(lockMacSecret),
    command: type,
    latticeCode,
  }
  last = last.then(() => (signal.aborted ? undefined : exchange(order, signal)))
}

/** Comes back when nothing runs any more: after that no lock will answer. */
export const lockAtRest = () => last

/** Gives up what still runs and lets go of the lock. */
export async function closeLock() {
  running?.abort()
  await last
  await closeBluetooth()
}
