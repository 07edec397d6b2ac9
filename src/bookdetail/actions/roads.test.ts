import { expect, test } from 'vitest'
import type { View } from '../availability'
import type { BookItem } from '@/foundation/records/bookItem'
import { basketObstacle, borrowObstacle, purchaseObstacle } from './roads'

const copy = (given: Partial<BookItem> = {}) =>
  ({
    id: '1',
    status: 1,
    shareBookFreeType: 1,
    secondHandFineness: 1,
    secondHandBookType: 1,
    ...given,
  }) as BookItem

const places = {
  region: { findBooks: false, findwarehouseType: '', isHaveScanAgain: false },
  pavilion: { findBooks: true, findwarehouseType: '1', isHaveScanAgain: false },
  scanned: { findBooks: true, findwarehouseType: 1, isHaveScanAgain: true },
  members: { findBooks: true, findwarehouseType: '4', isHaveScanAgain: false },
  membersScanned: { findBooks: true, findwarehouseType: 4, isHaveScanAgain: true },
}

/** Three copies, all free, unless `stock` says otherwise; `used` are for sale. */
function view(
  place: keyof typeof places,
  {
    stock = [3, 0, 0],
    used = 0,
    here = copy(),
  }: { stock?: number[]; used?: number; here?: BookItem | null } = {},
): View {
  const [all, frozen, browseStock] = stock
  const data = { stock: all, frozen, browseStock, qualifiedStock: used }
  const focus = here ?? undefined
  const figures = { freeBookNum: 0, notFreeBookNum: 0, secondHandBookNum: used, availablePurchaseCount: used }
  return { ...places[place], isScanBook: false, data, shujiahao: focus, bookStatusForm: focus, ...figures }
}

const onSpotOnly = '当前图书仅可在现场翻阅'

test.each([
  ['region', {}, undefined],
  ['region', { stock: [2, 0, 2] }, onSpotOnly],
  ['pavilion', { stock: [2, 2, 0] }, '当前图书暂无库存'],
  ['members', { stock: [] }, '当前图书暂无库存'],
  ['scanned', { here: copy({ secondHandFineness: 4 }) }, '新书不可借'],
  ['scanned', { here: copy({ status: 2 }) }, '此书不可借'],
  ['scanned', { here: copy({ shareBookFreeType: '3' }) }, onSpotOnly],
  ['pavilion', { here: copy({ status: 2 }) }, undefined],
  ['membersScanned', { here: copy({ status: 2 }) }, '此书不可借'],
  ['membersScanned', { here: copy() }, undefined],
] as const)('borrowing (%s, %o): %s', (place, given, reason) => {
  expect(borrowObstacle(view(place, given as object))).toBe(reason)
})

test.each([
  ['region', { used: 0 }, '当前图书暂无库存'],
  ['region', { used: 1, here: null }, undefined],
  ['pavilion', { used: 0 }, '当前图书暂无库存'],
  ['pavilion', { used: 2, here: copy({ secondHandBookType: '2' }) }, '此书不可买'],
  ['scanned', { here: copy({ secondHandFineness: 4 }) }, undefined],
  ['scanned', { here: copy({ status: 2 }) }, '此书不可买'],
] as const)('buying (%s, %o): %s', (place, given, reason) => {
  expect(purchaseObstacle(view(place, given as object))).toBe(reason)
})

test.each([
  ['region', { stock: [2, 2, 0] }, '暂无可卖/可借'],
  ['region', { stock: [2, 0, 2] }, onSpotOnly],
  ['region', { stock: [2, 2, 0], used: 1 }, undefined],
  ['pavilion', { stock: [2, 0, 2] }, onSpotOnly],
  ['scanned', { here: copy({ shareBookFreeType: 3 }) }, onSpotOnly],
  ['members', { here: null, stock: [] }, '当前图书暂无库存'],
  ['members', {}, undefined],
  ['members', { here: copy({ status: 2 }) }, undefined],
  ['scanned', { here: copy({ secondHandFineness: 4 }) }, undefined],
] as const)('into the basket (%s, %o): %s', (place, given, reason) => {
  expect(basketObstacle(view(place, given as object))).toBe(reason)
})
