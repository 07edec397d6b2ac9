import { expect, it } from 'vitest'
import type { SettlementGroup } from '@/foundation/records/settlementHandOver'
import { keptRows } from './keptRows'

const groups: SettlementGroup[] = [
  {
    warehouse: '',
    warehouseCode: '001',
    list: [
      { id: 'BJ1', categoryId: 'BJ1', bookItemId: '' },
      { id: 'BJ1', categoryId: 'BJ1', bookItemId: 'C1' },
      { id: 'C2', categoryId: 'BJ2', bookItemId: 'C2' },
      { id: 'BJ3', categoryId: 'BJ3' },
      { id: 'BJ3', categoryId: 'BJ3', secondHandFineness: 2 },
    ],
  },
  { warehouse: '', warehouseCode: '002', list: [{ id: 'BJ1', categoryId: 'BJ1' }] },
]

it.each([
  {
    name: 'the title, not its copy',
    rows: [{ id: 'row', categoryId: 'BJ1', warehouseCode: '001' }],
    kept: ['001:'],
  },
  { name: 'a chosen copy', rows: [{ id: 'row', categoryId: 'BJ1', bookItemId: 'C1' }], kept: ['001:C1'] },
  { name: 'a copy that is its own row', rows: [{ id: 'C2', categoryId: 'BJ2' }], kept: ['001:C2'] },
  {
    name: 'the same title elsewhere',
    rows: [{ id: 'x', categoryId: 'BJ1', warehouseCode: '002' }],
    kept: ['002:'],
  },
  {
    name: 'one of two rows of the same title',
    rows: [{ id: 'row', categoryId: 'BJ3', warehouseCode: '001' }],
    kept: ['001:'],
  },
  { name: 'nothing', rows: [], kept: [] },
])('keeps $name', ({ rows, kept }) => {
  const left = keptRows(groups, rows)
  expect(
    left.flatMap(({ warehouseCode, list }) => list.map((row) => `${warehouseCode}:${row.bookItemId ?? ''}`)),
  ).toEqual(kept)
})
