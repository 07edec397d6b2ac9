import type { Phone } from '../../fixtures'

/** Records the GET requests of a phone; the result gives the fields of those to a path, oldest first. */
export function listen(app: Phone) {
  const all: URL[] = []
  app.page.on('request', (request) => all.push(new URL(request.url())))
  const sent = (path: string) =>
    all.filter(({ pathname }) => pathname.includes(path)).map((url) => Object.fromEntries(url.searchParams))
  return Object.assign(sent, { forget: () => void all.splice(0) })
}

export const queryOf = (app: Phone) =>
  Object.fromEntries(new URL(app.page.url().replace('#', '')).searchParams)

export const stored = (app: Phone, key: string) =>
  app.page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? 'null') as unknown, key)
