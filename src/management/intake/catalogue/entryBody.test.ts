import { expect, test } from 'vitest'
import type { CatalogueEntry } from './catalogueEntry'
import { entryBody, fieldFault, fieldsOf, priceRulesOf, pricesOf } from './entryBody'
import { toAdd, toAddLike, workOn, type SameOptions } from './sameOptions'

const isbnCode = '9787020002207'
const rules = { rrDefaultDailyRent: 100, rrMinDailyRent: 0.1, shbBookDefaultDisCount: 0.35 }
const record = {
  id: 'T',
  categoryName: '边城',
  author: '沈从文',
  frontImgId: 'old',
  seriesName: '文集',
  stock: 3,
}

const bodyOf = (options: SameOptions, loaded?: CatalogueEntry, typed = {}) =>
  entryBody({
    options,
    record: loaded,
    pictureIds: 'new',
    rules,
    warehouseCode: '001',
    fields: { ...fieldsOf(options, loaded), ...typed },
  })

test.each([
  ['39.8', '0.40', 13.929999999999998],
  [5, '0.10', 1.75],
  ['100.5', '1.01', 35.175],
  ['0', 0, 0],
  ['', 0, 0],
])('the prices for %j', (price, rent, secondPrice) => {
  expect(pricesOf(price, rules)).toMatchObject({ rent, secondPrice })
})

test.each([null, { ...rules, rrDefaultDailyRent: '0' }, { ...rules, rrMinDailyRent: '' }])(
  'no prices are made from %j',
  (values) => expect(priceRulesOf(values)).toBeUndefined(),
)

test.each(['-1', 'abc', '1e3'])('the price %s is refused', (fixedPrice) => {
  const fields = { isbnCode, categoryName: '边城', author: '沈从文', publisher: '中华书局', fixedPrice }
  expect(fieldFault(fields)).toBe('请输入正确的定价')
})

test('a new title copies nothing, and one of a set copies its pattern', () => {
  const added = bodyOf(toAdd(isbnCode), undefined, { categoryName: '呐喊', author: '鲁迅' })
  expect(added).toMatchObject({
    id: '',
    isbnCode,
    bookNum: '1',
    page: '',
    specification: '1',
    volumeNumberType: '1',
    smallImgId: null,
    managerImgId: null,
    frontImgId: null,
    addCategoryNameUpdateType: 2,
    addAuthorUpdateType: 2,
    categoryNameUpdateType: 1,
    authorUpdateType: 1,
  })
  expect(added).not.toHaveProperty('seriesName')

  const copied = bodyOf(toAddLike(isbnCode, 'T', true), record, { categoryName: '边城 下' })
  expect(copied).toMatchObject({
    id: '',
    seriesName: '文集',
    volumeNumberType: '2',
    addCategoryNameUpdateType: 2,
    addAuthorUpdateType: 1,
    categoryNameUpdateType: 3,
    authorUpdateType: 2,
  })
  expect(copied).not.toHaveProperty('stock')
})

test.each([
  [{ frontImgRetakeType: 2 }, { smallImgId: null, managerImgId: 'new', frontImgId: 'old' }],
  [
    { status: '3', frontImgId: '' },
    { smallImgId: 'new', managerImgId: 'new', frontImgId: 'new' },
  ],
])('where the photo goes for %j', (marks, pictures) => {
  const entry = { ...record, ...marks }
  expect(bodyOf(workOn(entry, isbnCode)!, entry)).toMatchObject({ id: 'T', ...pictures })
})

const set = { seriesCompleteType: '2' }
const update = { saveType: 'update', bookId: 'T' }
const retake = { ...update, frontImgRetakeType: '2', needUserTakePhoto: true }

test.each([
  [{ ...set, origin: 2 }, undefined, { ...update, origin: true }],
  [{ ...set, origin: 2 }, 'detail', { ...update, isMore: true, showTips: false }],
  [{ ...set, frontImgRetakeType: '2' }, undefined, { saveType: 'add', bookId: '' }],
  [{ ...set, frontImgRetakeType: '2' }, 'scanPage', { ...retake, isMore: true, showTips: true }],
  [{ frontImgRetakeType: '2', status: 3, frontImgId: '' }, undefined, retake],
  [{ status: 3, frontImgId: null }, 'detail', { ...update, needUserTakePhoto: true }],
  [{ ...set, status: 3 }, 'detail', undefined],
] as const)('the way of %j (chosen in %s)', (marks, chosenIn, options) => {
  expect(workOn({ ...record, ...marks }, isbnCode, chosenIn)).toEqual(
    options && { isbnCode, frontImgRetakeType: '1', ...options },
  )
})
