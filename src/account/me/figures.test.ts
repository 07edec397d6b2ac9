import { expect, test } from 'vitest'
import { getStorage } from '@/phone/storage'
import { pointsOf } from '@/points/shared/pointsAccount'
import { freeDeposit, shortCount } from './figures'
import { keepManagerAccount, managedCodes } from './managerAccount'

test.each([
  [null, 0],
  [9999, 9999],
  ['10000', '1.0w'],
  [12345, '1.2w'],
])('%s follows read %s', (count, text) => expect(shortCount(count)).toBe(text))

test('amounts that come as text or not at all are added as numbers', () => {
  expect(freeDeposit({ deposit: 99 }, '99')).toBe('0.00')
  expect(pointsOf({ points: '12', pointsLastYear: '3' })).toBe(15)
})

test.each([
  ['004,009,-1', '-1'],
  ['HZ-1001,004', 'HZ-1001,004'],
  [null, ''],
])('an account of the pavilions %s manages "%s"', (codes, stored) => expect(managedCodes(codes)).toBe(stored))

test('a keeper who was relieved of all pavilions is left with none', () => {
  for (const belongWarehouseCode of ['001,004', null]) keepManagerAccount({ belongWarehouseCode })
  expect(getStorage('belongWarehouseCode')).toBe('')
})
