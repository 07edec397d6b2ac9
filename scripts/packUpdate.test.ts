import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { strFromU8, unzipSync } from 'fflate'
import { afterAll, expect, test, vi } from 'vitest'
import { signedVersion } from '../src/foundation/start/updatePackage'

// Each test starts a program, and one of them builds.
vi.setConfig({ testTimeout: 60_000 })

// An app of one script, which tells what it was built with.
const folder = mkdtempSync(join(tmpdir(), 'pagora-'))
afterAll(() => rmSync(folder, { recursive: true }))
const files = {
  'package.json': '{ "version": "1.4.2" }',
  'index.html': '<script type="module" src="/main.js"></script>',
  'main.js': 'document.title = import.meta.env.VITE_API + import.meta.env.VITE_UPDATE_PUBLIC_KEY',
}
for (const [name, text] of Object.entries(files)) writeFileSync(join(folder, name), text)

function run(args: string[], settings: Record<string, string> = {}) {
  const program = fileURLToPath(new URL('packUpdate.js', import.meta.url))
  const env = { ...process.env, VITE_API: '', VITE_UPDATE_PUBLIC_KEY: '', ...settings }
  return spawnSync(process.execPath, [program, ...args], { cwd: folder, env, encoding: 'utf8' })
}

const [, publicKey = ''] = /=(.+)/.exec(run(['--new-key', 'own.pem']).stdout) ?? []
const pack = (settings: Record<string, string>) => run(['--key', 'own.pem', '--out', 'update'], settings)

test.each([
  ['no server', {}, 'VITE_API'],
  ['a server that phones refuse to ask', { VITE_API: 'http://api.test' }, 'VITE_API'],
  [
    "another key's app",
    { VITE_API: 'https://api.test', VITE_UPDATE_PUBLIC_KEY: 'MFkw' },
    'VITE_UPDATE_PUBLIC_KEY',
  ],
])('an update for %s is refused', (_, settings, reason) => {
  const { status, stderr } = pack(settings)
  expect([status, stderr]).toEqual([1, expect.stringContaining(reason)])
})

test('an update is built for the server and the key with which it is signed', async () => {
  expect(pack({ VITE_API: 'https://api.test' }).stderr).toBe('')
  const update = new Uint8Array(readFileSync(join(folder, 'update')))
  expect(await signedVersion(update.buffer, publicKey)).toBe('1.4.2')
  const app = Object.values(unzipSync(update)).map((file) => strFromU8(file))
  expect(app.join()).toContain(`https://api.test${publicKey}`)
})
