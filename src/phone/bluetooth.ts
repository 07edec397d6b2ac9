import { isNative } from './platform'
import type { Bluetooth } from './radio'

export * from './radio'

let isUsed = false

export async function bluetooth(): Promise<Bluetooth> {
  isUsed = true
  return (await (isNative ? import('./native/bluetooth') : import('./desk/bluetooth'))).bluetooth
}

/** Never rejects, so that it can be called to clean up before a new attempt. */
export async function closeBluetooth() {
  if (isUsed) await (await bluetooth()).close().catch(() => undefined)
}
