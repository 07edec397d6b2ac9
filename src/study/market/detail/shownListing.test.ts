import { expect, test } from 'vitest'
import type { Listing } from '@/shell/cards/studyListing'
import { informationRows } from './catalogue'
import { isOffShelf, mapBookstore, mapListing } from './shownListing'

test.each<[Listing, string[], string]>([
  [{ listingType: 2, packageContent: '{"tags":["A"," B","A",""]}', conditionRemark: '旧' }, ['A', 'B'], ''],
  [
    { listingType: 3, packageContent: '{', conditionRemark: '甲、乙，丙', description: ' 好 ' },
    ['甲', '乙', '丙'],
    '好',
  ],
  [{ listingType: 4, packageContent: 'null' }, [], ''],
  [{ listingType: 1, conditionRemark: ' 有笔记、划线 ' }, [], '有笔记、划线'],
])('tags and description of %j', (listing, descriptionTags, description) => {
  expect(mapListing(listing)).toMatchObject({ descriptionTags, description })
})

test.each<[object, object | undefined, boolean]>([
  [{}, undefined, false],
  [{ listingStatus: '1', stock: '2' }, { businessStatus: '1', status: null, riskStatus: 2 }, false],
  [{ stock: '0' }, undefined, true],
  [{ stock: null }, undefined, true],
  [{ listingStatus: 4 }, undefined, true],
  [{}, { businessStatus: 2 }, true],
  [{}, { businessStatus: 1, status: 0 }, true],
  [{}, { businessStatus: 1, riskStatus: 3 }, true],
  [{}, {}, true],
])('%j in the study %j is off the shelf: %s', (listing, bookstore, off) => {
  const shown = mapListing({ listingStatus: 1, stock: 1, ...listing })
  expect(isOffShelf({ ...shown, ...(bookstore && mapBookstore({ bookstore })) })).toBe(off)
})

test('the seller’s facts win over the catalogue’s, and blank ones are left out', () => {
  const title = { categoryName: '别名', author: '余华', fixedPrice: 20, page: 191, binding: ' ' }
  const rows = (originalPrice: number) =>
    informationRows(mapListing({ title: '活着', originalPrice }), title).map(
      ({ label, value }) => label + value,
    )
  expect(rows(0)).toEqual(['书名活着', '作者余华', '定价¥20.00', '页数191'])
  expect(rows(35)).toContain('定价¥35.00')
})
