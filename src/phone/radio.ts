/** A device's advertisement. */
export interface FoundDevice {
  /** The MAC address on Android, a UUID on iOS. */
  deviceId: string
  name: string
  /** Strength of its signal in dBm. */
  RSSI: number
  /** Manufacturer data: the company id (two bytes, little-endian), then the payload. */
  advertisData: Uint8Array
}

export interface Characteristic {
  uuid: string
  /** Takes writes. */
  write: boolean
  /** Sends notifications. */
  notify: boolean
}

/** The address of a connected device's characteristic. */
export interface ValuePlace {
  deviceId: string
  service: string
  characteristic: string
}

/** The device has gone, or was never connected. */
export class ConnectionLost extends Error {}

/** What keeps the app from finding devices. Before Android 12 it needs the position too, and on HarmonyOS it may. */
export type BluetoothObstacle = 'off' | 'refused' | 'locationOff' | 'locationRefused'

/** Bluetooth Low Energy. Starting what already runs succeeds; any other failure rejects. */
export interface Bluetooth {
  /** Warms up ahead of use, without a permission prompt. */
  expectDevices(): void
  /** Initialises the adapter, and asks for missing permissions and for what is off. False while one is missing. */
  open(): Promise<boolean>
  /** Why `open` gave false. */
  obstacle?: BluetoothObstacle
  /** Ends the search and every connection. */
  close(): Promise<void>
  /** Reports every advertisement, repeats included. Resolves when the search has begun. */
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
