import { expect, it, vi } from 'vitest'
import { notice } from '@/runtime/overlays'
import { gezidataOf, readGezidata } from './gezidata'

vi.mock('@/foundation/request', async () => ({
  ...(await import('@/foundation/request/reply')),
  getData: async (path: string) => ({
    resultCode: '000000',
    data: path.includes('bookShelf')
      ? shelf
      : path.endsWith('query')
        ? { list: [1, 2] }
        : { smartLockId: 'S1' },
  }),
}))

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

it('reads the grid of a lattice, and reports a code that it cannot parse', async () => {
  expect(await readGezidata('001-3-2-1')).toMatchObject({ geziIndexLast: 6, mencount: 2 })
  expect(await readGezidata('001-3-A')).toBeUndefined()
  expect(notice.value?.text).toBe('格子编号解析失败，请联系书阁管理员')
})
