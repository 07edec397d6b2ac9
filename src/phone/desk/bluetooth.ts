import { ConnectionLost, type Bluetooth } from '../radio'
import { allLocks, loadCabinets } from './cabinet/cabinets'
import type { Lock } from './cabinet/lock'
import { showCabinets } from './cabinet/showCabinets'

interface Connection {
  lock: Lock
  onLost: () => void
  onValue?: (value: Uint8Array) => void
}

const LOCK_SERVICE = '0000fee7-0000-1000-8000-00805f9b34fb'
const WRITES = '000036f5-0000-1000-8000-00805f9b34fb'
const REPLIES = '000036f6-0000-1000-8000-00805f9b34fb'

const connections = new Map<string, Connection>()
let advertising: ReturnType<typeof setInterval> | undefined

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

function connectionTo(deviceId: string) {
  return connections.get(deviceId) ?? fail()
}

function fail(): never {
  throw new ConnectionLost('no connection')
}

/** In place of the phone's radio: around the desk stand the cabinets of the local server. */
export const bluetooth: Bluetooth = {
  expectDevices: () => void loadCabinets().then(() => showCabinets()),

  async open() {
    await loadCabinets()
    showCabinets()
    return true
  },

  async close() {
    await bluetooth.stopSearch()
    await Promise.all([...connections.keys()].map(bluetooth.disconnect))
  },

  async search(onFound) {
    clearInterval(advertising)
    const advertise = () => {
      for (const [place, lock] of allLocks().entries()) {
        const { name, address, near } = lock.hardware
        onFound({ deviceId: address, name, RSSI: near ? -25 : -48 - place, advertisData: lock.advertisement })
      }
    }
    advertising = setInterval(advertise, 250)
  },

  async stopSearch() {
    clearInterval(advertising)
  },

  async connect(deviceId, onLost) {
    const lock = allLocks().find(({ hardware }) => hardware.address === deviceId) ?? fail()
    await pause(150)
    connections.set(deviceId, { lock, onLost })
    showCabinets(lock)
  },

  async disconnect(deviceId) {
    connections.get(deviceId)?.lock.hangUp()
    connections.delete(deviceId)
  },

  async services(deviceId) {
    connectionTo(deviceId)
    return ['00001800-0000-1000-8000-00805f9b34fb', LOCK_SERVICE]
  },

  async characteristics(deviceId, service) {
    connectionTo(deviceId)
    if (service !== LOCK_SERVICE) return []
    return [
      { uuid: WRITES, write: true, notify: false },
      { uuid: REPLIES, write: false, notify: true },
    ]
  },

  async listen({ deviceId }, onValue) {
    connectionTo(deviceId).onValue = onValue
  },

  async write({ deviceId }, value) {
    const connection = connectionTo(deviceId)
    // The motor takes its time.
    void pause(400).then(() => {
      if (connections.get(deviceId) !== connection) return
      const reply = connection.lock.hear(value)
      if (reply) connection.onValue?.(reply)
    })
  },
}
