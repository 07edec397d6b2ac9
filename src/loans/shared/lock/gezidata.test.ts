import { expect, it } from 'vitest'
import { gezidataOf } from './gezidata'

const shelf = { shelfLayers: 6, shelfLattices: 2 }

it('finds the cells of a lattice and of its door', () => {
  expect(gezidataOf('001-3-2-1', shelf, 2)).toMatchObject({
    gezicount: 12,
    geziwidth: 260,
    geziheight: 634 / 6,
    geziIndex: 8,
    geziIndexLast: 6,
    shelfCode: '3',
    arr3: 1,
  })
  // A door over more layers than there are begins at the top.
  expect(gezidataOf('001-3-5FR', shelf, 4)).toMatchObject({ geziIndex: 3, geziIndexLast: 0, arr3: 2 })
  expect(gezidataOf('001-3-A', shelf, 1)).toBeUndefined()
})
