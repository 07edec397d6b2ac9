import { expect, test } from 'vitest'
import { cabinetGrid } from './cabinetGrid'
import { installPlan } from './installPlan'
import { latticeChanges } from './smartLocks'
import { locksAmong } from './useDeviceSearch'

const latticesOn = (shelfCode: string, locks: string[]) =>
  locks.map((smartLockId, at) => ({ latticeCode: `${shelfCode}-${at + 1}`, shelfCode, smartLockId }))

test('added and removed lattices keep their order, and empty entries are none', () => {
  expect(latticeChanges('a,,b,c,', ['e', 'b', 'd'])).toEqual({
    addBookLattices: 'e,d',
    deleteBookLattices: 'a,c',
  })
})

test('the grid stands as the cabinet does, with the icon of each enabled lock at the bottom', () => {
  const locks = [
    { id: 'A', status: '1' },
    { id: 'B', status: 1 },
    { id: 'off', status: 3 },
  ]
  const cells = cabinetGrid(latticesOn('s', ['A', 'B', 'A', 'off', '', 'gone', 'A']), 2, locks)
  expect(cells.map((cell) => [cell.latticeCode, cell.canOpenLock, cell.showIcon, cell.color])).toEqual([
    ['s-5', false, false, undefined],
    ['s-6', false, false, undefined],
    ['s-3', true, false, '#FCD200'],
    ['s-4', false, false, undefined],
    ['s-1', true, true, '#FCD200'],
    ['s-2', true, true, '#FFA92D'],
  ])
})

test('the plan names a lock once, leaves out a short row and is as high as its last shelf', () => {
  const plan = installPlan(
    [{ shelfCode: 'a' }, { shelfCode: 'b', shelfLattices: '1' }],
    [...latticesOn('a', ['A', '', 'A', 'unlisted', 'A']), ...latticesOn('b', ['B', 'A'])],
    ['A', 'B'].map((id) => ({ smartLockId: id, serialNumber: `SN${id}` })),
  )
  expect(plan.titles.map(({ y }) => y)).toEqual([40, 250])
  expect(plan.height).toBe(360)
  expect(
    plan.cells.map(({ x, y, fill, outline, serialNumber }) => [x, y, fill, outline, serialNumber]),
  ).toEqual([
    [0, 50, '#FFA92D', '#fff', 'SNA'],
    [200, 50, '#fff', '#fff', ''],
    [0, 100, '#FFA92D', '#fff', ''],
    [200, 100, '#fff', '#000', ''],
    [0, 260, '#FFA92D', '#fff', ''],
    [0, 310, '#FCD200', '#fff', 'SNB'],
  ])
})

test('only locks within reach are found, each address once', () => {
  const device = (deviceId: string, name: string, RSSI: number, last: number) => ({
    deviceId,
    name,
    RSSI,
    advertisData: Uint8Array.of(0, 0, 0xa4, 1, 2, 3, 4, last),
  })
  const found = locksAmong([
    device('faint', 'OK-CT60', -98, 1),
    device('too faint', 'OK-CT60', -99, 2),
    device('near', 'OK-XG70', -50, 10),
    device('again', 'OK-XG70', -40, 10),
    device('earphones', 'Buds', -30, 4),
  ])
  expect(found.map(({ id, macAddress }) => [id, macAddress])).toEqual([
    ['near', 'A4:01:02:03:04:0A'],
    ['faint', 'A4:01:02:03:04:01'],
  ])
})
