// Takes the pictures for `npm run look`. It keeps the app and a browser ready, so that a picture takes a moment,
// and ends by itself when nobody has asked for one for ten minutes.
import { chromium } from '@playwright/test'
import { createServer, createServerModuleRunner, type Plugin } from 'vite'
import { answeredPaths } from '../server/framework/answeredPaths'
import type { LocalServer } from '../server/index'
import { findChromium } from './chromium.js'

const port = Number(process.argv[3])
const app = `http://127.0.0.1:${port}`
const restingTime = 10 * 60_000

const executablePath = await findChromium()
const browser = executablePath ? await chromium.launch({ executablePath }) : undefined
browser?.on('disconnected', () => process.exit())

let idle: ReturnType<typeof setTimeout> | undefined
function rest() {
  clearTimeout(idle)
  idle = setTimeout(() => (browser ? browser.close() : process.exit()), restingTime)
}
rest()

/** The local servers of the pictures that are being taken, each with fresh records. */
const records = new Map<string, LocalServer>()

const pictures: Plugin = {
  name: 'pictures',
  enforce: 'pre',
  configureServer(vite) {
    vite.middlewares.use((request, response, next) => {
      const own = records.get(/\blook=(\w+)/.exec(request.headers.cookie ?? '')?.[1] ?? '')
      if (own && answeredPaths.test(request.url ?? '')) void own.handle(request, response)
      else next()
    })
    vite.middlewares.use('/look', async (request, response, next) => {
      // No page of another site can send this without asking first.
      if (request.headers['content-type'] !== 'application/json') return next()
      clearTimeout(idle)
      const parts: Buffer[] = []
      for await (const part of request) parts.push(part as Buffer)
      // Loaded anew each time: the local server's code may have changed, and its records should be fresh.
      const runner = createServerModuleRunner(vite.environments.ssr, { hmr: false })
      const result = await runner
        .import<typeof import('./takePictures')>('/scripts/takePictures.ts')
        .then(({ takePictures }) =>
          takePictures(JSON.parse(Buffer.concat(parts).toString()), app, records, browser),
        )
        .catch((error: Error) => ({ pictures: [], faults: [], error: error.stack }))
      await runner.close()
      response.end(JSON.stringify(result))
      rest()
    })
  },
}

const vite = await createServer({
  logLevel: 'silent',
  clearScreen: false,
  cacheDir: 'node_modules/.vite/look',
  plugins: [pictures],
  server: { host: '127.0.0.1', port, strictPort: true },
})
await vite.listen()
