import { isNative } from './platform'

/** What a device tells everybody around it. */
export interface FoundDevice {
  /** By which this phone knows it; on iOS that is not its address. */
  deviceId: string
  name: string
  /** Strength of its signal in dBm. */
  RSSI: number
  /** Its maker's data: two bytes of the maker's number, the lower one first, and what the maker adds. */
  advertisData: Uint8Array
}

export interface Characteristic {
  uuid: string
  /** Takes writes. */
  write: boolean
  /** Sends its value by itself. */
  notify: boolean
}

/** Where a value of a connected device is found. */
export interface ValuePlace {
  deviceId: string
  service: string
  characteristic: string
}

/** The device has gone, or was never connected. */
export class ConnectionLost extends Error {}

/** Bluetooth Low Energy. What is on already counts as switched on; all else that fails rejects. */
export interface Bluetooth {
  /** Devices will soon be wanted; nothing is asked of the user yet. */
  expectDevices(): void
  /** Makes it ready and asks the user for what is missing. False while it is off or not allowed. */
  open(): Promise<boolean>
  /** Ends the search and every connection. */
  close(): Promise<void>
  /** Reports a device each time that it is heard. */
  search(onFound: (device: FoundDevice) => void): Promise<void>
  stopSearch(): Promise<void>
  connect(deviceId: string, onLost: () => void): Promise<void>
  disconnect(deviceId: string): Promise<void>
  services(deviceId: string): Promise<string[]>
  characteristics(deviceId: string, service: string): Promise<Characteristic[]>
  listen(place: ValuePlace, onValue: (value: Uint8Array) => void): Promise<void>
  /** Rejects with `ConnectionLost` when there is no connection. */
  write(place: ValuePlace, value: Uint8Array): Promise<void>
}

let isUsed = false

export async function bluetooth(): Promise<Bluetooth> {
  isUsed = true
  return (await (isNative ? import('./native/bluetooth') : import('./desk/bluetooth'))).bluetooth
}

/** Never fails: whoever begins anew wants nothing left over from before. */
export async function closeBluetooth() {
  if (isUsed) await (await bluetooth()).close().catch(() => undefined)
}
