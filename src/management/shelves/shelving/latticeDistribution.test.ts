import { expect, test } from 'vitest'
import { byLattice, pageSum } from './latticeDistribution'

test('lattices keep the order of their first copy, and copies without one share a tab', () => {
  const lattices = ['001-2-1-1', null, '001-1-1-1', '001-2-1-1', '暂未分配', '']
  const tabs = byLattice(lattices.map((latticeId, index) => ({ id: String(index), latticeId })))
  expect(tabs.map(({ code, copies }) => [code, copies.map(({ id }) => id).join()])).toEqual([
    ['001-2-1-1', '0,3'],
    ['暂未分配', '1,4,5'],
    ['001-1-1-1', '2'],
  ])
})

test('page counts add up as numbers, and a missing one adds nothing', () => {
  expect(pageSum([200, '310', null, undefined].map((page) => ({ id: '1', page })))).toBe(510)
})
