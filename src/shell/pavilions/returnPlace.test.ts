import { expect, it } from 'vitest'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { placeInstruction, returnPlace } from './returnPlace'

const designated: Pavilion = { returnPositionType: 1, returnPositionLattice: '001-3-2FL, 001-3-2FR' }
const bar: Pavilion = { returnPositionType: 2, returnPositionLattice: '吧台' }

it.each<[string, Pavilion, Parameters<typeof returnPlace>[1], string, string]>([
  ['the lattice that is set', designated, { isHome: true }, '001-3-2FL', '到达书架，将图书放入指定格子'],
  // Not the first of all its lattices: whoever empties the set one wouldn't find the books.
  ['the same away from home', designated, {}, '001-3-2FL', '到达书架，将图书放入指定格子'],
  ['any lattice where books go back into their own', { returnPositionType: 4 }, {}, '', '到达书架'],
  ['a place without its name', { returnPositionType: 2 }, {}, '', '找到指定位置，将图书放好'],
  ['a named place', bar, {}, '', '找到【吧台】，将图书放好'],
  ['the basket', { returnPositionType: 3 }, {}, '', '找到【共享/还书篮】放入图书'],
  ['nothing known', {}, {}, '', '找到【共享/还书篮】放入图书'],
  [
    'a sharer’s own lattice',
    { ...bar, shareBookPositionType: 1, shareBookPosition: '001-1-1-1' },
    { isShare: true },
    '001-1-1-1',
    '到达书架，将图书放入指定格子，并点击下方',
  ],
])('leads to %s', (_name, pavilion, where, latticeCode, text) => {
  const place = returnPlace(pavilion, where)
  expect(place.latticeCode).toBe(latticeCode)
  expect(placeInstruction(place, '放入', false)[0]!.text).toContain(text)
})

it('lets books back into their own lattices at home only', () => {
  const pavilion: Pavilion = { returnPositionType: 4 }
  expect(returnPlace(pavilion, { isHome: true }).type).toBe(4)
  expect(returnPlace(pavilion).type).toBe(1)
})
