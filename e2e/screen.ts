import { setTimeout as sleep } from 'node:timers/promises'
import { errors, type BrowserContextOptions, type Locator, type Page, type Request } from '@playwright/test'

/** A phone as most readers have it. */
export const phone: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
  reducedMotion: 'reduce',
}
// The local server runs in this process and writes its dates as the phone reads them.
process.env.TZ = phone.timezoneId

/** A phone that tells where it is: in the middle of the demonstration city. */
export const located = {
  permissions: ['geolocation'],
  geolocation: { latitude: 36.6615, longitude: 117.0145 },
}

/** What a person can reach: the page on top and what lies over it. */
export const reachable = '#app > :not(.page-frame:not([data-top]))'
export const screenOf = (page: Page) => page.locator(reachable)

/** The place in a list of elements of the first one that nothing covers, else of the last. */
function firstFree(elements: Element[]) {
  const free = elements.findIndex((element) => {
    const box = element.getBoundingClientRect()
    const hit = document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2)
    return hit && (element.contains(hit) || hit.contains(element))
  })
  return free >= 0 ? free : elements.length - 1
}

async function bestMatch(ways: Locator[]): Promise<Locator | undefined> {
  for (const [rank, way] of ways.entries()) {
    const seen = way.filter({ visible: true })
    const place = await seen.evaluateAll(firstFree)
    // The page may have been drawn between two look-ups: a sentence that quotes a button must not win over it.
    if (place >= 0) return (await bestMatch(ways.slice(0, rank))) ?? seen.nth(place)
  }
}

/** How long a text that is only part of a sentence waits for a better match, such as a dialog's button. */
const grace = 500

function lookFor(page: Page, text: string, inSentences: boolean) {
  const screen = screenOf(page)
  const inControls = screen.locator('button, a, label, [role=button], [role=tab], .tap').getByText(text)
  return bestMatch([
    screen.getByText(text, { exact: true }),
    screen.getByLabel(text, { exact: true }),
    screen.getByPlaceholder(text, { exact: true }),
    ...(inSentences ? [screen.getByText(text)] : [inControls]),
  ])
}

/**
 * Finds what a person would mean by a text: the text itself, else a label or placeholder, else a part of a text.
 * Of several it takes the first that nothing covers.
 */
async function find(page: Page, text: string, timeout = 10_000) {
  const start = Date.now()
  const end = start + timeout
  for (;;) {
    const found = await lookFor(page, text, Date.now() - start > grace)
    if (found) return found
    if (Date.now() > end) throw new Error(`"${text}" is not on the screen`)
    await sleep(50)
  }
}

/**
 * Acts on what a text means, and looks it up again when the match doesn't become ready: while the screen changes,
 * its position among the matches goes stale.
 */
async function actOn(page: Page, text: string, act: (found: Locator, timeout: number) => Promise<void>) {
  const end = Date.now() + 20_000
  for (let timeout = 1000; ; timeout *= 1.5) {
    try {
      return await act(await find(page, text), timeout)
    } catch (error) {
      if (!(error instanceof errors.TimeoutError) || Date.now() > end) throw error
      // A tap that ran out of time on its way may have landed, and must not be made twice.
      const lastTry = error.message.split('retrying tap action').at(-1)!
      if (lastTry.includes('performing tap action')) return
    }
  }
}

/** Taps what carries this text, label or placeholder. */
export const tap = (page: Page, text: string) => actOn(page, text, (found, timeout) => found.tap({ timeout }))

export const fill = (page: Page, label: string, text: string) =>
  actOn(page, label, (found, timeout) => found.fill(text, { timeout }))

const pending = new WeakMap<Page, Set<Request>>()

/**
 * Waits until the page on top is there and nothing loads any more, at most for the given time: some pages ask
 * the server again and again.
 */
export async function settle(page: Page, limit = 5000) {
  const opened = Date.now() + 15_000
  while (!(await page.evaluate(hasPage).catch(() => false))) {
    if (Date.now() > opened) throw new Error('no page has opened')
    await sleep(40)
  }
  const end = Date.now() + limit
  // Asking the page costs more than waiting, so it is asked only when no request has run for a while.
  for (let quiet = 0; Date.now() < end; await sleep(40)) {
    quiet = pending.get(page)?.size ? 0 : quiet + 1
    if (quiet < 5) continue
    const askedAt = Date.now()
    const drawing = await page.evaluate(isDrawing).catch(() => true)
    // A page that answers slowly is at work, and may be about to load more.
    if (!drawing && Date.now() - askedAt < 50 && !pending.get(page)?.size) return
    quiet = 2
  }
}

const hasPage = () => !!document.querySelector('[data-top]')?.getBoundingClientRect().height

function isDrawing() {
  const isNear = (image: Element) => image.getBoundingClientRect().top < innerHeight
  return document.fonts.status === 'loading' || [...document.images].some((it) => !it.complete && isNear(it))
}

const nameOf = (request: Request) =>
  `${request.method()} ${request.url().replace(/^http:\/\/127\.0\.0\.1:\d+/, '')}`

/** Notes the page's running requests for `settle`, and hands every fault to the given function. */
export function watch(page: Page, report: (fault: string) => void) {
  const running = new Set<Request>()
  pending.set(page, running)
  page.on('request', (request) => request.resourceType() !== 'eventsource' && running.add(request))
  page.on('requestfinished', (request) => running.delete(request))
  page.on('requestfailed', (request) => {
    running.delete(request)
    const reason = request.failure()?.errorText ?? ''
    if (!reason.includes('ERR_ABORTED')) report(`${nameOf(request)} failed: ${reason}`)
  })
  page.on('response', (response) => {
    if (response.status() >= 400) report(`${nameOf(response.request())} answered ${response.status()}`)
  })
  page.on('pageerror', (error) => report(`Page error: ${error.stack ?? error.message}`))
  page.on('console', (message) => {
    const text = message.text()
    const isFault = message.type() === 'error' || /^(\[Vue warn\]|No page for the route)/.test(text)
    // The browser's own note of a failed request is reported above, with the address.
    if (isFault && !text.startsWith('Failed to load resource')) report(`Console: ${text}`)
  })
}

/** Starts the app at a page, with the given values in storage. */
export async function openApp(page: Page, origin: string, address: string, storage: object) {
  // Storage is written from a page of the same origin on which the app doesn't run.
  if (page.url() !== `${origin}/icon.svg`) await page.goto(`${origin}/icon.svg`)
  await page.evaluate((values) => {
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value))
  }, storage)
  await page.goto(`${origin}/#/${address.replace(/^[#/]+/, '')}`)
  await settle(page)
}
