import { expect, test } from 'vitest'
import { latticeRows } from './shelfLayout'

test.each([
  ['-1-1 -1-2 -2-1 -3-1', ['-3-1', '-2-1', '-1-1 -1-2']],
  ['#1-1 #1-2 #2-1 #2-2', ['#1-2 #2-2', '#1-1 #2-1']],
  ['-1FL -门口 -1FR', ['-门口', '-1FL -1FR']],
])('the lattices %s are drawn with the highest layer on top', (places, rows) => {
  const lattices = places.split(' ').map((place) => ({ shelfCode: '001-2', latticeCode: `001-2${place}` }))
  const drawn = latticeRows(lattices).map((row) =>
    row.map(({ latticeCode }) => latticeCode!.slice(5)).join(' '),
  )
  expect(drawn).toEqual(rows)
})
