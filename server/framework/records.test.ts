import { expect, it, vi } from 'vitest'

/** Two seeds that each take the first free copy, registered in the given order. */
async function seeded(order: ('orderLoans' | 'orderSeconds')[]) {
  vi.resetModules()
  const { makeDb, records } = await import('./records')
  records('copies', () => [{ id: 'first' }, { id: 'second' }] as never)
  for (const name of order) records(name, (db, random) => [db.copies.shift(), random()] as never)
  const { orderLoans, orderSeconds } = makeDb()
  return { orderLoans, orderSeconds }
}

it('makes the same records in whatever order their files are loaded', async () => {
  expect(await seeded(['orderSeconds', 'orderLoans'])).toEqual(await seeded(['orderLoans', 'orderSeconds']))
})
