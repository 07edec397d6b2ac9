/*
 * Checks the weight helpers and the way of a stored listing into the form and back into the body
 * that is sent.
 */
import { expect, test, vi } from 'vitest'
import type { Listing } from '@/shell/cards/studyListing'
import { buildBundleListing } from '../form/listingBody'
import { adjustWeight, bundleFormOf, bundleRefusal, normalizeWeight } from './bundleForm'

// Puts an empty module in place of the platform code, so that importing the form doesn't load it.
vi.mock('../../../common/studyPlatform', () => ({}))

test('the weight moves by half a kilogram and is kept to hundredths', () => {
  expect([adjustWeight('', 1), adjustWeight('0.5', 1), adjustWeight('0.3', -1)]).toEqual(['0.5', '1', '0.01'])
  expect(['1.234', '0.001', '0', 'x'].map(normalizeWeight)).toEqual(['1.23', '0.01', '', ''])
})

const stored: Listing = {
  id: 'L1',
  listingType: 2,
  title: '绘本',
  description: '十册',
  bookQuantity: 10,
  salePrice: 30,
  stock: 0,
  conditionRemark: '有折痕、无缺页',
  productWeight: 2,
  supportBookCoupon: 1,
  productImages: '["a"]',
  deliveryType: 3,
  freightType: 3,
  fixedFreight: 6,
}

// The tags come back in the order of the tag group, not of the stored remark, so the two swap
// places. Stock 0 is raised to 1.
test('an edit sends back what was stored, restocked and with its coupon setting', () => {
  expect(buildBundleListing(bundleFormOf(stored), ['a'], stored)).toMatchObject({
    ...stored,
    stock: 1,
    draft: false,
    conditionRemark: '无缺页、有折痕',
  })
})

// Freight type 2 becomes method 1, which the form check turns down.
test('freight paid on delivery has to be chosen again', () => {
  expect(bundleRefusal(bundleFormOf({ ...stored, freightType: 2 }))).toBe(
    '请完善发货方式，固定邮费最多两位小数',
  )
})
