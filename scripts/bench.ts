// `npm run bench`: how fast the app is on a slow phone. It prints figures, never a verdict.
import { resolve } from 'node:path'
import { chromium, type Browser, type CDPSession, type Page } from '@playwright/test'
import { build } from 'vite'
import { openApp, phone, settle } from '../e2e/screen'
import { createLocalServer, storageAfterLogin } from '../server/index'
import { findChromium } from './chromium.js'

const runs = 5
const slowdown = 4

const units = {
  'Start until the home page can be used': 'ms',
  'Code that it needed': 'KB',
  'Opening a book: its page stands': 'ms',
  'Opening a book: it is filled': 'ms',
  'Frames lost while the feed scrolls': '%',
  'Of that time, a tap would have waited': '%',
}

/** The time (in the page's own count) at which the page on top, of the given route, shows all these texts. */
async function timeOf(page: Page, route: string, ...texts: string[]) {
  const time = await page.waitForFunction(
    ({ route, texts }) => {
      const shown = document.querySelector(`[data-top][data-route="${route}"]`)?.textContent?.trim()
      return shown && texts.every((text) => shown.includes(text)) && performance.now()
    },
    { route, texts },
    { timeout: 60_000 },
  )
  return Number(await time.jsonValue())
}

/** Kilobytes of scripts and styles that have arrived. */
const codeOf = (page: Page) =>
  page.evaluate(() =>
    (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name }) => /\.(js|css)$/.test(name))
      .reduce((sum, { decodedBodySize }) => sum + decodedBodySize / 1024, 0),
  )

const seconds = 1.9

/** Scrolls the feed fast and tells the shares of frames that the screen lacked, and that the page's own code missed. */
async function scrollFeed(browser: Browser, page: Page, devtools: CDPSession) {
  const displayed = 'disabled-by-default-display.framedisplayed'
  await browser.startTracing(page, { categories: [displayed] })
  const scrolling = devtools.send('Input.synthesizeScrollGesture', {
    x: 195,
    y: 600,
    yDistance: -6000,
    speed: 3000,
    gestureSourceType: 'mouse',
  })
  const answered = await page.evaluate(
    (seconds) =>
      new Promise<number>((resolve) => {
        const end = performance.now() + seconds * 1000
        let frames = 0
        const next = () => {
          frames++
          if (performance.now() < end) requestAnimationFrame(next)
          else resolve(frames)
        }
        requestAnimationFrame(next)
      }),
    seconds,
  )
  await scrolling
  const trace: { traceEvents: { cat: string; ts: number }[] } = JSON.parse(
    (await browser.stopTracing()).toString(),
  )
  const times = trace.traceEvents.filter(({ cat }) => cat.includes(displayed)).map(({ ts }) => ts)
  const start = Math.min(...times)
  const shown = times.filter((time) => time < start + seconds * 1e6).length
  return [shown, answered].map((frames) => 100 * Math.max(0, 1 - frames / (60 * seconds)))
}

async function measure(browser: Browser, origin: string, login: object, book: { id: string; name: string }) {
  const page = await browser.newPage({ ...phone, reducedMotion: 'no-preference' })
  const devtools = await page.context().newCDPSession(page)
  await openApp(page, origin, '/pages/index/starePage', { ...login })
  await devtools.send('Network.clearBrowserCache')
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })

  const shell = 'pages/index/index'
  await page.goto('about:blank')
  await page.goto(`${origin}/#/${shell}`, { waitUntil: 'commit' })
  const start = await timeOf(page, shell, '首页', '书阁', '共享')
  const code = await codeOf(page)
  await settle(page)

  const lost = await scrollFeed(browser, page, devtools)
  const scrolled = await page.locator('[data-top] .page-scroller').evaluate((element) => element.scrollTop)
  if (scrolled < 3000) throw new Error(`The feed has scrolled by ${scrolled} px only`)

  const bookPage = 'pageshome/pages/bookDetails'
  const tapped = await page.evaluate((address) => {
    location.hash = address
    return performance.now()
  }, `/${bookPage}?id=${book.id}`)
  const stands = await timeOf(page, bookPage)
  const filled = await timeOf(page, bookPage, book.name)
  await page.context().close()
  return [start, code, stands - tapped, filled - tapped, ...lost]
}

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

const dist = resolve('node_modules/.cache/pagora/bench')
// Whoever runs this file has already said that it is for development.
process.env.NODE_ENV = 'production'
// Its own mode: the settings of a release would name the real server.
await build({ mode: 'bench', logLevel: 'error', build: { outDir: dist, emptyOutDir: true } })
const server = createLocalServer({ dist, log: false })
const origin = await server.listen()
const browser = await chromium.launch({ executablePath: await findChromium() })
const [title] = server.db.titles
const login = storageAfterLogin(server, 'reader')

const results: number[][] = []
for (let run = 0; run < runs; run++)
  results.push(await measure(browser, origin, login, { id: title!.id, name: title!.categoryName }))
await browser.close()
await server.close()

console.log(`Medians of ${runs} runs, with the processor slowed down ${slowdown} times\n`)
Object.entries(units).forEach(([name, unit], at) =>
  console.log(
    `${name.padEnd(42)}${median(results.map((run) => run[at]!))
      .toFixed(0)
      .padStart(6)} ${unit}`,
  ),
)
