import { generateKeyPairSync } from 'node:crypto'
import { unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { packUpdate, publicKeyText } from '../../../scripts/packUpdate.js'
import { shouldPromptAppUpdate } from './update'
import { signedVersion } from './updatePackage'

test.each([
  ['1.10.0', '1.9.9', '1.0.0', true],
  ['1.2.1', '1.2', '1.2', true],
  [' 1.3 ', '1.2.9', '1.2.9', true],
  [3, '2.9.9', '1', true],
  ['1.02', '1.2', '1.0', false],
  ['1.2', '1.2.0', '1.0', false],
  ['2.0.0', '2.0.0', '1.9.0', false],
  ['2.0.0', '1.9.0', '2.0.0', false],
  ['2.0b', '1.0', '1.0', false],
  ['2..0', '1.0', '1.0', false],
  ['2.0.', '1.0', '1.0', false],
  [undefined, '1.0', '1.0', false],
])('a server at %s offers an update to package %s on app %s: %s', (server, installed, runtime, offered) => {
  expect(shouldPromptAppUpdate(server, installed, runtime)).toBe(offered)
})

const keys = () => generateKeyPairSync('ec', { namedCurve: 'P-256' }).privateKey
const own = keys()
const files = {
  'index.html': new TextEncoder().encode('<!doctype html>'),
  'assets/a.js': new Uint8Array(5000),
}

const packed = (change: (update: Uint8Array) => Uint8Array = (update) => update) =>
  new Uint8Array(change(packUpdate(files, '1.4.2', own))).buffer

test('a signed package tells its version and can be unpacked', async () => {
  expect(await signedVersion(packed(), publicKeyText(own))).toBe('1.4.2')
  expect(unzipSync(new Uint8Array(packed()))).toEqual(files)
})

const raised = (update: Uint8Array) => {
  update[update.length - 90]! += 1
  return update
}

test.each([
  ['another key', packed(), publicKeyText(keys())],
  ['no key', packed(), ''],
  ['a changed version', packed(raised), publicKeyText(own)],
  ['a changed file', packed((update) => update.with(60, update[60]! ^ 1)), publicKeyText(own)],
  ['no signature', packed((update) => update.slice(0, -100)), publicKeyText(own)],
])('a package with %s is refused', async (_, update, key) => {
  await expect(signedVersion(update, key)).rejects.toThrow()
})
