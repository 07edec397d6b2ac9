/*
 * Checks how the book page derives the price of a loan, the look of its buttons, the priced
 * condition and the links beside the headings. Each case names only the fields that matter; `view`
 * and `copy` fill in the rest, and the functions under test pick the situation from those flags.
 * Since they work on plain objects, no component is mounted and nothing is mocked.
 */
import { expect, test } from 'vitest'
import { buttonLooks, loanLinks, loanPrice, pricedGrade, type View } from './availability'
import type { BookItem } from '@/foundation/records/bookItem'

/**
 * Without overrides this is a copy that can be both borrowed for rent and bought, so a case
 * changes just the field that spoils one of these.
 */
const copy = (given: Partial<BookItem>) =>
  ({
    id: '1',
    status: 1,
    shareBookFreeType: 1,
    secondHandFineness: 2,
    secondHandBookType: 1,
    ...given,
  }) as BookItem

/**
 * A given `data` replaces the default whole, it isn't merged: `{ stock: 2, frozen: 2 }` has no
 * `browseStock` left.
 */
const view = (given: Partial<View>): View => ({
  findBooks: false,
  findwarehouseType: '',
  isHaveScanAgain: false,
  isScanBook: false,
  freeBookNum: 0,
  notFreeBookNum: 0,
  secondHandBookNum: 0,
  availablePurchaseCount: 0,
  data: { stock: 5, frozen: 1, browseStock: 1 },
  ...given,
})
const inPavilion = { findBooks: true, findwarehouseType: '1' }
/**
 * One object serves as both `shujiahao` and `bookStatusForm`, because `loanPrice` reads the first
 * and `buttonLooks` the second for a scanned copy.
 */
const scanned = (given: Partial<BookItem>) => {
  const shujiahao = copy(given)
  return { ...inPavilion, isHaveScanAgain: true, isScanBook: true, shujiahao, bookStatusForm: shujiahao }
}
/**
 * Type 4 is tested before `findBooks`, so this is 'members' and not 'pavilion'.
 */
const members = { findBooks: true, findwarehouseType: '4' }

// Scanned cases are judged by the copy alone and skip the stock. Elsewhere the reason for having
// no copies comes first, then the counts: 1 free and 2 rented copies give the rent with
// `fromFree`, 1 free copy alone gives 免费.
test.each<[Partial<View>, object]>([
  [{ notFreeBookNum: 3 }, { rent: true }],
  [{}, { rent: true }],
  [
    { freeBookNum: 1, notFreeBookNum: 2 },
    { rent: true, fromFree: true },
  ],
  [{ freeBookNum: 1 }, { texts: ['免费'] }],
  [{ data: { stock: 3, frozen: 1, browseStock: 2 } }, { texts: ['仅可店内阅读'] }],
  [{ data: {} }, { texts: ['暂无共享'] }],
  [{ data: { stock: 2, frozen: 2 } }, { texts: ['全部借出'] }],
  [scanned({}), { rent: true }],
  [scanned({ shareBookFreeType: '2' }), { texts: ['免费'] }],
  [scanned({ shareBookFreeType: 2, secondHandFineness: 4 }), { texts: ['新书不可借'] }],
  [scanned({ shareBookFreeType: 3 }), { texts: ['仅可店内阅读'] }],
  [scanned({ shareBookFreeType: 3, status: 2 }), { texts: ['仅可店内阅读', '此书不可借'] }],
  [{ ...scanned({}), shujiahao: undefined }, { texts: ['此书不可借'] }],
  [members, { texts: ['免费'] }],
  [{ ...members, isHaveScanAgain: true }, { texts: ['此书不可借'] }],
  [{ ...members, data: {} }, { texts: ['暂无共享'] }],
])('%j costs %j', (given, price) => expect(loanPrice(view(given))).toEqual(price))

test.each<[Partial<View>, boolean, boolean]>([
  // Copies for reading on the spot keep the button alive: it tells what they are for.
  [{ data: { stock: 3, frozen: 1, browseStock: 2 }, availablePurchaseCount: 1 }, true, true],
  [{ data: { stock: 2, frozen: 2 } }, false, false],
  [{ ...inPavilion, secondHandBookNum: 1 }, true, true],
  [scanned({}), true, true],
  [scanned({ secondHandFineness: 4 }), false, true],
  [scanned({ status: 2 }), false, false],
  [scanned({ secondHandBookType: 2 }), true, false],
  [{ ...members, isHaveScanAgain: true, shujiahao: copy({ status: 2 }) }, false, false],
])('the buttons for %j', (given, borrow, buy) => expect(buttonLooks(view(given))).toEqual({ borrow, buy }))

// The one qualified copy is frozen, 1 - 1 = 0, so the search moves on to grade 2. With no stock at
// all it ends at the sealed new grade, 4.
test('the price of a pavilion is that of its cheapest copies, that of a scanned copy its own', () => {
  const data = { relativelyNewStock: 2, extremelyNewStock: 1, qualifiedStock: 1, qualifiedFrozen: 1 }
  expect(pricedGrade(view({ ...inPavilion, data }))).toBe(2)
  expect(pricedGrade(view({ ...inPavilion, data: {} }))).toBe(4)
  expect(pricedGrade(view({ ...scanned({ secondHandFineness: 1 }), data }))).toBe(1)
})

test('how many copies there are, and how far', () => {
  const bookDistance = { shareDistance: '0.41' }
  const links = (given: Partial<View>) => loanLinks({ ...view(given), bookDistance })
  expect(links({})).toEqual({ copies: '', leads: false, distance: '0.41' })
  expect(links({ data: { stock: 1, frozen: 1 } }).distance).toBe('')
  // The default stock gives 5 - 1 - 1 = 3 copies to borrow.
  expect(links(inPavilion)).toEqual({ copies: '3本可借', leads: true, distance: '' })
  expect(links({ ...members, isHaveScanAgain: true })).toMatchObject({ copies: '3本可借', leads: false })
})
