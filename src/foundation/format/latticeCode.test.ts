import { expect, test } from 'vitest'
import {
  displayCode,
  displayLatticeCode,
  extractShelfNo,
  getLatticeGroupKey,
  hasSmartLock,
  inferShelfCode,
  parseLatticeCode,
} from './latticeCode'

test.each([
  ['WH01-3-3FL', '', { shelfCode: 'WH01-3', shelfNo: '3', layer: 3, column: 1, side: 'L', format: 'side' }],
  [' WH01-3-2r ', '', { raw: 'WH01-3-2r', layer: 2, column: 2, side: 'R', format: 'side' }],
  ['WH01-3#2-5', '', { shelfCode: 'WH01-3', layer: 5, column: 2, side: '', format: 'hash-v2' }],
  ['WH01-3-2#5F', 'WH01-3', { shelfCode: 'WH01-3', layer: 5, column: 2, format: 'hash' }],
  ['WH01-3-2#-5f', 'WH01-3', { layer: 5, column: 2, format: 'hash' }],
  ['WH01-12-4-2', '', { shelfCode: 'WH01-12', shelfNo: '12', layer: 4, column: 2, format: 'legacy' }],
])('%s on the shelf "%s"', (code, shelf, lattice) => {
  expect(parseLatticeCode(code, shelf)).toMatchObject(lattice)
})

test.each(['WH01-3-2#5F', 'WH01-3-X', 'WH01-3-3F', 'WH01-3-3-2-1', '', undefined])(
  '%s is no lattice',
  (code) => expect(parseLatticeCode(code)).toBeUndefined(),
)

test('short forms and groups', () => {
  expect(['WH01-3-3FL', 'WH01-3', 'WH01', ''].map(displayCode)).toEqual(['3-3FL', '3', 'WH01', ''])
  expect(displayLatticeCode('WH01-3-3FL', 'WH01-3')).toBe('3FL')
  expect(displayLatticeCode('WH01-30-3FL', 'WH01-3')).toBe('WH01-30-3FL')
  expect(getLatticeGroupKey('WH01-3-3FL')).toBe('WH01-3-3')
  expect(getLatticeGroupKey('WH01-3-X')).toBe('WH01-3-X')
  expect(inferShelfCode('WH01-3')).toBe('WH01-3')
  expect(extractShelfNo('WH01-A')).toBe('01')
  expect([{ smartLockId: '' }, { smartLockId: '7' }, undefined].map(hasSmartLock)).toEqual([
    false,
    true,
    false,
  ])
})
