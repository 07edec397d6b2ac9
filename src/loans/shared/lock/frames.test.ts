import { createCipheriv } from 'node:crypto'
import { expect, it } from 'vitest'
import { commandFrame, decrypt, encrypt, hexOfList, lockOf, readReply, tokenRequests } from './frames'

const password = '0A14FF000709'
const token = 'C1D2E3F4'

it('writes byte lists as digits', () => {
  expect(hexOfList('10,20,255,0,7,9')).toBe(password)
  expect(hexOfList('')).toBe('00')
  // Too large for a byte: the length tells it.
  expect(hexOfList('256,1')).toBe('10001')
})

it.each([
  ['ok-xg70', 'open', '050106 0A14FF000709 C1D2E3F4 000000'],
  ['ok-ct10n', 'open', '2000 0A14FF000709 00000000 C1D2E3F4'],
  ['ok-xg70', 'electricity', '02010101 C1D2E3F4 0000000000000000'],
  ['ok-ct10n', 'electricity', '110000000000000000000000 C1D2E3F4'],
  ['ok-xg70', 'close', '050C0101 C1D2E3F4 0000000000000000'],
  ['ok-ct10n', 'status', '050E0101 C1D2E3F4 0000000000000000'],
] as const)('%s: %s', (flavour, command, frame) => {
  expect(commandFrame(flavour, command, password, token)).toBe(frame.replaceAll(' ', ''))
})

it.each([
  ['ok-xg70', '060207 C1D2E3F4 0200000000000000000000', { token }],
  ['ok-ct10n', 'FC00 C1D2E3F4 00000000000000000000', { token }],
  ['ok-xg70', '050201 00 000000000000000000000000', { opened: true }],
  ['ok-xg70', '050201 01 000000000000000000000000', { opened: false }],
  ['ok-ct10n', 'DF01 00 00000000000000000000000000', { opened: true }],
  ['ok-ct10n', 'DF01 02 00000000000000000000000000', { opened: false }],
  ['ok-xg70', '020201 1E 000000000000000000000000', { electricity: 30 }],
  ['ok-ct10n', 'EE00 64 00000000000000000000000000', { electricity: 100 }],
  ['ok-xg70', '050D01 00 000000000000000000000000', undefined],
] as const)('%s says %s', (flavour, reply, meaning) => {
  expect(readReply(flavour, reply.replaceAll(' ', ''))).toEqual(meaning)
})

it('encrypts one block as AES-128 does', () => {
  const key = '000102030405060708090A0B0C0D0E0F'
  const block = encrypt('00112233445566778899AABBCCDDEEFF', key)
  expect(Buffer.from(block).toString('hex')).toBe('69c4e0d86a7b0430d8cdb78070b4c55a')
  expect(decrypt(new Uint8Array([...block, 1, 2, 3]), key)).toBe('00112233445566778899AABBCCDDEEFF')
  expect(decrypt(block.slice(0, 15), key)).toBe('')

  const other = createCipheriv('aes-128-ecb', Buffer.from(key, 'hex'), null).setAutoPadding(false)
  expect(Buffer.from(encrypt(tokenRequests['ok-xg70'], key))).toEqual(
    other.update(Buffer.from(tokenRequests['ok-xg70'], 'hex')),
  )
})

it('knows a lock by its name and its address by what it sends', () => {
  const device = { deviceId: 'x', RSSI: -60, advertisData: Uint8Array.of(1, 2, 0xa4, 0xc1, 0x38, 0, 0x0b, 9) }
  expect(lockOf({ ...device, name: 'OK-XG70-1' })).toEqual({
    address: 'A4:C1:38:00:0B:09',
    flavour: 'ok-xg70',
  })
  expect(lockOf({ ...device, name: 'OK-CT60' })?.flavour).toBe('ok-ct10n')
  expect(lockOf({ ...device, name: 'Headphones' })).toBeUndefined()
  expect(
    lockOf({ ...device, name: 'OK-CT60', advertisData: device.advertisData.subarray(0, 7) }),
  ).toBeUndefined()
})
