import { expect, test } from 'vitest'
import { pricingOf } from '../form/pricing'
import { applyBatchPrice, applySuggestedPrice, candidateOf, entryOf } from './bookEntry'
import { informationRefusal } from './bookInformation'

const entry = (categoryName: string, secondPrice?: number) =>
  entryOf(candidateOf({ categoryName, secondPrice }, ''))

test('a batch prices all ticked books or none, and no suggestion replaces its price', () => {
  const [priced, unpriced] = [entry('甲', 25), entry('乙')]
  expect(applyBatchPrice([priced, unpriced], 'discount', '8')).toBe('《乙》缺少二手定价')
  expect(applyBatchPrice([priced], 'discount', '11')).toBe('请输入0.1～10折')
  expect(applyBatchPrice([priced], 'fixed', '0.001')).toBe('请输入正确的固定金额')
  expect(priced.salePrice).toBe('')

  applyBatchPrice([priced], 'discount', '8')
  applySuggestedPrice(
    priced,
    pricingOf({ shbBookCategoryFinenessDisCount: [{ name: '较新', disCount: 0.5 }] }),
  )
  expect(priced.salePrice).toBe('20.00')
})

test.each([
  [{ isbn: 'ISBN 978-7-5333-0001-2', originalPrice: '39.50' }, undefined],
  [{ name: '  ' }, '请完整填写必填信息'],
  [{ isbn: '9787533300013' }, '识别错误，重新扫码'],
  ...['0.00', '39.505', '.5', '39.', '¥39'].map((originalPrice) => [
    { originalPrice },
    '请输入正确的图书定价',
  ]),
] as [object, string?][])('a typed book with %o', (given, refusal) => {
  const form = { isbn: '9787533300012', name: '书', author: '人', publisher: '社', originalPrice: '39' }
  expect(informationRefusal({ ...form, ...given })).toBe(refusal)
})
