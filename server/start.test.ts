/*
 * Starts the server as a child process with the arguments of the `server` script, waits for the
 * port in its output and fetches one cover. The script's first word is dropped and the running
 * Node takes its place, so it has to be the plain Node command.
 */
import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { expect, it, onTestFinished } from 'vitest'

it('starts as `npm run server` does and draws a picture', { timeout: 60_000 }, async () => {
  const { scripts } = JSON.parse(readFileSync('package.json', 'utf8')) as { scripts: { server: string } }
  // Without npm in between, which would leave the server running when it is killed.
  const [, ...args] = scripts.server.split(' ')
  // Port 0 lets the system choose a free port.
  const server = spawn(process.execPath, [...args, '--port', '0'])
  onTestFinished(() => void server.kill())
  const address = await new Promise<string>((resolve, reject) => {
    let output = ''
    server.stderr.on('data', (text) => (output += text))
    server.stdout.on('data', (text) => {
      output += text
      // Searches all output so far, since a chunk may end inside the address. The space after the
      // digits shows that the port is complete.
      const [, port] = /http:\/\/localhost:(\d+)\s/.exec(output) ?? []
      if (port) resolve(`http://127.0.0.1:${port}`)
    })
    server.on('close', () => reject(new Error(`the server has ended:\n${output}`)))
  })

  const cover = await fetch(`${address}/sso/image/download?imageId=cover-1`)
  expect([cover.status, cover.headers.get('content-type')]).toEqual([200, 'image/jpeg'])
  // A JPEG starts with the bytes ff d8.
  expect(Buffer.from(await cover.arrayBuffer()).toString('hex', 0, 2)).toBe('ffd8')
})
