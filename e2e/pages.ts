import { readdirSync } from 'node:fs'
import type { LocalServer } from '../server/index'
import type { Stored } from '../src/phone/storage'
import type { QueryInput, RoutePath } from '../src/runtime/routeTable'
import type { Phone } from './fixtures'

export interface Opening {
  /** Who opens the page: a reader unless somebody else is named. */
  as?: 'keeper' | 'visitor' | (string & {})
  query?: QueryInput
  /** What the page before it would have left in storage. */
  storage?: Partial<Stored>
  /** What the person does before the page is filled: a search, or the way from the page `from`. */
  steps?: (phone: Phone) => Promise<unknown>
  /** Where the steps begin, with the query. Odd answers would bar that way, so those rounds open the page itself. */
  from?: RoutePath
}

/**
 * What the sweep opens a page with, where it needs more than its route. A function may read and change the
 * server's records first. Each feature exports its lines from e2e/<feature>/pages.ts.
 */
export type SweepLines = Partial<
  Record<RoutePath, Opening | ((db: LocalServer['db'], origin: string) => Opening)>
>

export const pages: SweepLines = {}

for (const file of readdirSync(new URL('.', import.meta.url), { recursive: true, encoding: 'utf8' })) {
  if (!/[\\/]pages\.ts$/.test(file)) continue
  const lines: SweepLines = (await import(`./${file.replaceAll('\\', '/')}`)).default
  const twice = Object.keys(lines).find((route) => route in pages)
  if (twice) throw new Error(`Two sweep lines for ${twice}; the second is in e2e/${file}.`)
  Object.assign(pages, lines)
}
