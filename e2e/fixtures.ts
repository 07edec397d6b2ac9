import { test as base, expect, type Browser, type Page, type Route } from '@playwright/test'
import { allowOddAnswers, answering, type OddAnswers } from './answers'
import { fill, openApp, phone, screenOf, settle, tap, watch } from './screen'
import { createLocalServer, storageAfterLogin, type LocalServer } from '../server/index'

export { expect }

export interface Start {
  /** Who is logged in: a reader, a keeper or anybody by phone number; by default nobody. */
  as?: 'reader' | 'keeper' | (string & {})
  /** Values in storage before the app starts. */
  storage?: Record<string, unknown>
  /** How every request is answered instead of as usual. */
  answers?: OddAnswers
}

/** One person's phone with the app on it. */
export class Phone {
  /** What went wrong on this phone; a test fails with the first of them. */
  readonly faults: string[] = []
  private readonly expected: RegExp[] = []

  constructor(
    public page: Page,
    private readonly server: TestServer,
  ) {
    this.watch()
  }

  private watch() {
    watch(this.page, (fault) => {
      if (!this.expected.some((pattern) => pattern.test(fault))) this.faults.push(fault)
    })
  }

  /** Starts the app at a page. */
  async open(address: string, { as, storage = {}, answers }: Start = {}) {
    const login = as ? storageAfterLogin(this.server, as) : {}
    await openApp(this.page, this.server.origin, address, { ...login, ...storage, ...answering(answers) })
  }

  /** Waits until nothing loads any more. */
  settle() {
    return settle(this.page)
  }

  /** The page on top with everything that lies over it. */
  get screen() {
    return screenOf(this.page)
  }

  /** What scrolls on the page on top. */
  get scroller() {
    return this.page.locator('[data-top] .page-scroller')
  }

  get toast() {
    return this.page.locator('[data-toast]')
  }

  /** Taps what carries this text, label or placeholder. */
  async tap(text: string) {
    await tap(this.page, text)
  }

  async fill(label: string, text: string) {
    await fill(this.page, label, text)
  }

  async sees(...texts: (string | RegExp)[]) {
    for (const text of texts) await expect(this.screen.getByText(text).first()).toBeVisible()
  }

  async isAt(route: string) {
    await expect(this.page.locator('[data-top]')).toHaveAttribute('data-route', route)
  }

  async back() {
    await this.page.goBack()
  }

  /** A phone ends the app behind another one, and starts it anew: with its storage, but in a window without history. */
  async restart() {
    const ended = this.page
    await ended.evaluate(() => {
      Object.assign(localStorage, { deskPlatform: '"android"', agreement: 1 })
      dispatchEvent(new Event('pagehide'))
    })
    this.page = await ended.context().newPage()
    this.watch()
    await ended.close()
    await hasten(this.page)
    await this.page.goto(this.server.origin)
    await this.settle()
  }

  /**
   * Handles the next request to this address. The runner's own `times: 1` stops intercepting as soon as it has
   * matched, and then lets a request go that the handler still holds.
   */
  async once(address: string | RegExp | ((url: URL) => boolean), handle: (route: Route) => unknown) {
    let used = false
    await this.page.route(address, (route) => {
      if (used) return route.fallback()
      used = true
      return handle(route)
    })
  }

  /** The server hears the next request to this path, and the phone never hears the answer. */
  async loseAnswer(path: string) {
    this.expectFault(new RegExp(path))
    const lose = async (route: Route) => {
      await route.fetch()
      await route.abort()
    }
    await this.once(`**/${path}`, lose)
  }

  /** The server hears the next request to this path, and the phone waits for the answer in vain. */
  async hangAnswer(path: string) {
    await this.once(`**/${path}`, (route) => route.fetch().catch(() => undefined))
  }

  /** Says that a fault belongs to the test. */
  expectFault(pattern: RegExp) {
    this.expected.push(pattern)
  }
}

export type TestServer = LocalServer & { origin: string }

async function newPage(browser: Browser) {
  const context = await browser.newContext({ ...phone, deviceScaleFactor: 1 })
  await allowOddAnswers(context)
  return context.newPage()
}

/** A sheet takes no taps in its first half second. Ten times faster, no test has to wait for that. */
async function hasten(page: Page) {
  const time = await page.context().newCDPSession(page)
  await time.send('Animation.enable')
  await time.send('Animation.setPlaybackRate', { playbackRate: 10 })
}

async function phoneWith(page: Page, server: TestServer) {
  await hasten(page)
  return new Phone(page, server)
}

export const newPhone = async (browser: Browser, server: TestServer) =>
  phoneWith(await newPage(browser), server)

/**
 * Opens a window for every test of a worker. They are opened by a page that stays: so they share its process, which
 * has read the app's code already, and a start takes half as long.
 */
class Windows {
  private opener?: Page

  constructor(
    private readonly browser: Browser,
    private readonly server: TestServer,
  ) {}

  async open() {
    if (!this.opener) {
      this.opener = await newPage(this.browser)
      await this.opener.goto(`${this.server.origin}/icon.svg`)
    }
    const [page] = await Promise.all([
      this.opener.waitForEvent('popup'),
      // Cleared only now: a page that is being closed may still write.
      this.opener.evaluate(() => {
        localStorage.clear()
        window.open(location.href)
      }),
    ])
    await page.waitForLoadState()
    return page
  }

  /** Closes a test's window, and takes back what would reach the next one. */
  async close(page: Page) {
    const context = page.context()
    // A clock that a test has set can't be given back.
    const hasOwnClock = () => !setTimeout.toString().includes('[native code]')
    if (await page.evaluate(hasOwnClock).catch(() => true)) {
      this.opener = undefined
      return context.close()
    }
    for (const opened of context.pages()) if (opened !== this.opener) await opened.close()
    await context.clearPermissions()
    await context.setGeolocation(null)
  }
}

interface Fixtures {
  /** The phone of the person whom the test is about. */
  app: Phone
  /** Gives another person a phone. */
  another: () => Promise<Phone>
  freshRecords: void
}

export const test = base.extend<Fixtures, { server: TestServer; windows: Windows }>({
  server: [
    // eslint-disable-next-line no-empty-pattern -- the runner reads the names from the braces
    async ({}, use) => {
      const server = createLocalServer({ dist: process.env.PAGORA_TEST_APP, log: false })
      const origin = await server.listen()
      await use(Object.assign(server, { origin }))
      await server.close()
    },
    { scope: 'worker' },
  ],

  freshRecords: [
    async ({ server }, use) => {
      server.reset()
      await use()
      const { unknownPaths, failures } = server
      expect(unknownPaths, 'requests that the local server does not know').toEqual([])
      expect(failures, 'requests at which the local server failed').toEqual([])
    },
    { auto: true },
  ],

  another: async ({ browser, server }, use) => {
    const phones: Phone[] = []
    await use(async () => {
      const phone = await newPhone(browser, server)
      phones.push(phone)
      return phone
    })
    const faults = phones.flatMap((phone) => phone.faults)
    await Promise.all(phones.map((phone) => phone.page.context().close()))
    expect(faults, 'faults while the test ran').toEqual([])
  },

  windows: [async ({ browser, server }, use) => use(new Windows(browser, server)), { scope: 'worker' }],

  app: async ({ windows, server }, use, { errors }) => {
    const phone = await phoneWith(await windows.open(), server)
    await use(phone)
    expect(phone.faults, 'faults while the test ran').toEqual([])
    // A failed test ends its worker, and its page may hang.
    if (!errors.length) await windows.close(phone.page)
  },
})
