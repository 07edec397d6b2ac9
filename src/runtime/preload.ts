import { fetchPage, type RoutePath } from './routeTable'

/** The pages that readers most often open from a page, likeliest first. Keep it short: each is also evaluated. */
const likelyNext: Partial<Record<RoutePath, RoutePath[]>> = {
  'pages/index/index': [
    'pageshome/pages/bookDetails',
    'pageshome/pages/searchEntry',
    'pageshome/pages/other/loanSlipDetails',
    'pageshome/pages/other/organizationHome',
    'pagesbookBasket/pages/settlement',
    'pages/index/login',
  ],
  'pageshome/pages/searchEntry': ['pageshome/pages/bookDetails'],
  'pageshome/pages/findBooks': ['pageshome/pages/bookDetails', 'pageshome/pages/searchEntry'],
  'pageshome/pages/bookDetails': ['pagesbookBasket/pages/settlement', 'pages/index/login'],
  'pagesbookBasket/pages/settlement': ['pagesbookBasket/pages/paySuccess', 'pagesbookBasket/pages/payResult'],
  'pagesbookBasket/pages/paySuccess': ['pageshome/pages/other/loanSlipDetails'],
  'pageshome/pages/other/loanSlipDetails': [
    'pageshome/pages/other/takeTheBook',
    'pagesmy/pages/deposit/returnBookzison',
  ],
  'pagesmy/pages/deposit/returnBookzison': ['pagesmy/pages/deposit/returnFinish'],
}

/** Milliseconds that a new page gets for its own first screen, and that must pass after a touch or a scroll. */
const firstScreen = 1000
const afterInput = 400

const fetched = new Set<string>()
let waiting: RoutePath[] = []
let quietFrom = 0
let running = false

const holdFor = (time: number) => (quietFrom = Math.max(quietFrom, Date.now() + time))
const onInput = () => holdFor(afterInput)
const inputs = ['scroll', 'pointerdown', 'keydown']

async function idleMoment() {
  do {
    await new Promise((resolve) => setTimeout(resolve, Math.max(50, quietFrom - Date.now())))
    if ('requestIdleCallback' in globalThis) await new Promise((resolve) => requestIdleCallback(resolve))
  } while (Date.now() < quietFrom)
}

async function fetchWaiting() {
  running = true
  for (const name of inputs) addEventListener(name, onInput, { capture: true, passive: true })
  while (waiting.length) {
    await idleMoment()
    const route = waiting.shift()
    if (!route) break
    fetched.add(route)
    // A failure is reported when the page is really opened.
    await fetchPage(route).catch(() => undefined)
  }
  for (const name of inputs) removeEventListener(name, onInput, { capture: true })
  running = false
}

/** Fetches the pages that are likely to follow this one, one at a time and only while the reader does nothing. */
export function preloadAfter(route: string) {
  fetched.add(route)
  const wanted = new Set([...(likelyNext[route as RoutePath] ?? []), ...waiting])
  waiting = [...wanted].filter((next) => !fetched.has(next))
  holdFor(firstScreen)
  if (waiting.length && !running) void fetchWaiting()
}
