import type { Random } from './random'
import { randomOf } from './random'

/**
 * All records of one running server. A feature adds its own:
 *
 *   declare module '../framework/records' {
 *     interface Db { addresses: Address[] }
 *   }
 *   records('addresses', (db, random) => [...])
 *
 * A seed may read any other. Each has its own random numbers, and seeds run in the order of their names, not of
 * their files, so they come out the same at every start.
 */
export interface Db {
  /** The moment at which these records were made; dates in them are relative to it. */
  readonly madeAt: number
}

type Maker<Name extends keyof Db = keyof Db> = (db: Db, random: Random) => Db[Name]

const makers = new Map<keyof Db, Maker>()

export function records<Name extends Exclude<keyof Db, 'madeAt'>>(name: Name, make: Maker<Name>) {
  if (makers.has(name)) throw new Error(`the records "${name}" are made twice`)
  makers.set(name, make)
}

export function makeDb(): Db {
  const db = { madeAt: Date.now() } as Db
  for (const [name, make] of makers) {
    Object.defineProperty(db, name, {
      configurable: true,
      enumerable: true,
      get: () => keep(make(db, randomOf(name))),
      set: keep,
    })
    function keep(value: unknown) {
      Object.defineProperty(db, name, { value, writable: true, enumerable: true })
      return value
    }
  }
  // A seed may change what another has made (a loan holds its copies), so all are made now.
  for (const name of [...makers.keys()].sort()) void db[name]
  return db
}
