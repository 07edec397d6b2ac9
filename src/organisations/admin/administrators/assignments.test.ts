import { expect, test, vi } from 'vitest'
import { areAdministrators, assignmentChanges, hasExactly } from './assignments'

vi.mock('@/runtime/pages', () => ({}))

const offered = ['A', 'B', 'C']
const chosen = ['A', 'C']

test('each person gets their own additions and deletions, and pavilions of others are left alone', () => {
  const people = [
    { userId: 'swaps', userLevel: 2, warehouseCodes: 'A, B,Z' },
    { userId: 'stays', userLevel: 2, warehouseCodes: 'C,A,Z' },
    { userId: 'member', userLevel: '3', warehouseCodes: 'A,C' },
    { userId: 'fresh', userLevel: 2, warehouseCodes: null },
  ]
  expect(assignmentChanges(people, offered, chosen)).toEqual([
    { userId: 'swaps', addWarehouseCode: 'C', deleteWarehouseCode: 'B' },
    { userId: 'member', addWarehouseCode: '', deleteWarehouseCode: '' },
    { userId: 'fresh', addWarehouseCode: 'A,C', deleteWarehouseCode: '' },
  ])
})

test.each([
  [{ userId: '7', userLevel: '2', warehouseCodes: 'C,Z,A' }, true],
  [{ userId: 7, userLevel: 2, warehouseCodes: 'A,B,C' }, false],
  [{ userId: 7, userLevel: 3, warehouseCodes: 'A,C' }, false],
  [{ userId: 8, userLevel: 2, warehouseCodes: 'A,C' }, false],
])('a save that reads back as %j counts: %s', async (stored, counts) => {
  vi.stubGlobal('fetch', async () => Response.json({ resultCode: '000000', data: [stored] }))
  expect(await areAdministrators('O1', [{ userId: 7 }], (row) => hasExactly(row, offered, chosen))).toBe(
    counts,
  )
})
