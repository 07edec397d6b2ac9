import { expect, test } from 'vitest'
import { emptyStudyInventory, studyPurchaseRows } from './studyInventory'

test('offers of personal studies', () => {
  const listings = [
    { id: '1', stock: 0 },
    { id: '2', stock: 1, conditionLevel: 4, deliveryType: 2 as const, salePrice: 12, distanceKm: 0 },
    { id: '3', stock: 2, bookstoreName: '阿木的书房' },
  ]
  const [near, far, ...others] = studyPurchaseRows({ ...emptyStudyInventory(), listings })
  expect(others).toEqual([])
  expect(near).toMatchObject({
    listingId: '2',
    warehouse: '个人书房',
    // A scale of its own: pavilions call their fourth grade sealed new.
    conditionName: '过旧',
    deliveryText: '仅自提',
    price: '12.00',
    distanceValue: 0,
    distanceText: '0.00km',
  })
  expect(far).toMatchObject({
    warehouse: '阿木的书房',
    conditionName: '商品情况未填写',
    deliveryText: '',
    price: '0.00',
    distanceValue: 999999,
    distanceText: '--km',
  })
})
