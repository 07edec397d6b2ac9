import { expect, it } from 'vitest'
import '../features'
import { makeDb } from '../framework/records'
import { copyFor } from '../loans/orderLoanFees'

it('lets whoever borrows from the first pavilion open a cabinet', () => {
  const db = makeDb()
  const lent = db.titles.flatMap(({ id }) => copyFor(db, { categoryId: id }, '001') ?? [])
  const locked = db.lattices.filter(({ smartLockId }) => smartLockId).map(({ latticeCode }) => latticeCode)
  expect(lent.length).toBeGreaterThan(db.titles.length / 2)
  expect(lent.filter(({ latticeId }) => !locked.includes(latticeId))).toEqual([])
})
