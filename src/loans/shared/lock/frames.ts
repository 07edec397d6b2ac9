import { ecb } from '@noble/ciphers/aes.js'
import { bytesToHex, hexToBytes } from '@noble/ciphers/utils.js'
import type { FoundDevice } from '@/phone/bluetooth'

/** What is asked of a lock. */
export type LockCommand = 'open' | 'close' | 'status' | 'electricity'

/** The two families of locks; they differ in frames and in where a reply's fields stand. */
export type Flavour = 'ok-xg70' | 'ok-ct10n'

/** What a lock says; `opened` answers the open command, `electricity` is in percent. */
export type LockReply = { token: string } | { opened: boolean } | { electricity: number }

const hexOf = (byte: number) => byte.toString(16).toUpperCase().padStart(2, '0')

/** Bytes as the lock's record holds them, in decimal and joined by commas, as hexadecimal digits. */
export const hexOfList = (list: string) =>
  list
    .split(',')
    .map((byte) => hexOf(Number(byte)))
    .join('')

const lockNames = /OK-XG70|OK-CT10N|OK-CT60/

/** The address ("A4:C1:38:…") and family of a device that is a lock. */
export function lockOf({ name, advertisData }: FoundDevice) {
  if (!lockNames.test(name) || advertisData.length < 8) return undefined
  const address = [...advertisData.subarray(2, 8)].map(hexOf).join(':')
  const flavour: Flavour = name.includes('OK-XG70') ? 'ok-xg70' : 'ok-ct10n'
  return { address, flavour }
}

export const tokenRequests: Record<Flavour, string> = {
  'ok-xg70': '06010101000000000000000000000000',
  'ok-ct10n': '03000000000000000000000000000000',
}

const openFrames: Record<Flavour, (password: string, token: string) => string> = {
  'ok-xg70': (password, token) => `050106${password}${token}000000`,
  'ok-ct10n': (password, token) => `2000${password}00000000${token}`,
}

const electricityFrames: Record<Flavour, (token: string) => string> = {
  'ok-xg70': (token) => `02010101${token}0000000000000000`,
  'ok-ct10n': (token) => `110000000000000000000000${token}`,
}

/** The sixteen bytes of a command, before they are encrypted. */
export function commandFrame(flavour: Flavour, command: LockCommand, password: string, token: string) {
  switch (command) {
    case 'open':
      return openFrames[flavour](password, token)
    case 'electricity':
      return electricityFrames[flavour](token)
    case 'close':
      return `050C0101${token}0000000000000000`
    case 'status':
      return `050E0101${token}0000000000000000`
    default:
      throw new Error(`no such lock command: ${command as string}`)
  }
}

/** Understands a decrypted reply; undefined for all that the app doesn't ask for. */
export function readReply(flavour: Flavour, reply: string): LockReply | undefined {
  const bytes = (from: number, count = 1) => reply.slice(from * 2, (from + count) * 2)
  const field = flavour === 'ok-xg70' ? 3 : 2
  if (/^(0602|FC00)/.test(reply)) return { token: bytes(field, 4) }
  if (/^(050201|DF01)/.test(reply)) return { opened: bytes(field) === '00' }
  if (/^(020201|EE00)/.test(reply)) return { electricity: parseInt(bytes(field), 16) }
}

const blockCipher = (key: string) => ecb(hexToBytes(key), { disablePadding: true })

export const encrypt = (frame: string, key: string) => blockCipher(key).encrypt(hexToBytes(frame))

/** The first block of what a lock sent; empty when it is no whole block. */
export const decrypt = (value: Uint8Array, key: string) =>
  value.length < 16 ? '' : bytesToHex(blockCipher(key).decrypt(value.slice(0, 16))).toUpperCase()
