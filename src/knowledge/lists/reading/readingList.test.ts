/*
 * Checks how `linkedEntries` finds the typed title to replace: by entry id, or by text where
 * entries have no id.
 */
import { expect, test, vi } from 'vitest'
import { linkedEntries, type ListBook } from './readingList'

vi.mock('@/runtime/pages', () => ({}))

const book = { id: 'T1', frontImgId: 'cover' }
const typed = (userPutCategoryName: string, bookSecondItemId?: string): ListBook => ({
  userPutCategoryName,
  bookSecondItemId,
})

test.each([
  ['has moved', [typed('乙', 'b'), typed('甲', 'a')], typed('甲', 'a'), ['乙', 'T1']],
  ['was renamed', [typed('甲二', 'a'), typed('甲', 'b')], typed('甲', 'a'), ['T1', '甲']],
  ['has no id, like all others', [typed('乙'), typed('甲'), typed('丙')], typed('甲'), ['乙', 'T1', '丙']],
  ['was removed', [typed('乙', 'b')], typed('甲', 'a'), undefined],
])('a book takes the place of the one tapped title that %s', (_, items, tapped, titles) => {
  // In the renamed case id "a" decides, although the other entry now bears the tapped text; hence
  // "T1" comes first and "甲" stays.
  const entries = linkedEntries(items, tapped, book)
  expect(entries?.map(({ categoryId, userPutCategoryName }) => categoryId || userPutCategoryName)).toEqual(
    titles,
  )
})
