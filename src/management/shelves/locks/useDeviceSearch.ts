import { ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { lockOf } from '@/loans/shared/lock/frames'
import { patienceOf } from '@/loans/shared/lock/patience'
import { bluetooth, closeBluetooth, type FoundDevice } from '@/phone/bluetooth'
import { hideLoading, showLoading } from '@/runtime/overlays'
import { onUnload } from '@/runtime/pages'

export interface FoundLock {
  id: string
  deviceName: string
  macAddress: string
  RSSI: number
}

const weakestSignal = -99

/** The locks among the devices, one for each address, the nearest first. */
export function locksAmong(devices: Iterable<FoundDevice>) {
  const locks = new Map<string, FoundLock>()
  for (const device of devices) {
    const { deviceId: id, name: deviceName, RSSI } = device
    const macAddress = RSSI > weakestSignal && lockOf(device)?.address
    if (macAddress && !locks.has(macAddress)) locks.set(macAddress, { id, deviceName, macAddress, RSSI })
  }
  return [...locks.values()].sort((one, other) => other.RSSI - one.RSSI)
}

/** Looks for locks nearby. The radio goes on listening, so a lock that advertises seldom is in the next search. */
export function useDeviceSearch(signal: AbortSignal) {
  const { pause } = patienceOf(signal)
  const heard = new Map<string, FoundDevice>()
  const locks = ref<FoundLock[]>([])

  async function listen() {
    const radio = await bluetooth()
    if (!(await radio.open())) return
    await Promise.race([radio.stopSearch().catch(() => undefined), wait(600)])
    await pause(200)
    await radio.search((device) => lockOf(device) && heard.set(device.deviceId, device))
    await pause(1000)
    locks.value = locksAmong(heard.values())
  }

  const initBluetooth = useAction(async () => {
    if (signal.aborted) return
    locks.value = []
    showLoading('搜索设备...')
    await listen().catch(() => undefined)
    if (signal.aborted) await closeBluetooth()
    else hideLoading()
  })
  onUnload(() => initBluetooth.busy.value && hideLoading())

  return { locks, initBluetooth }
}
