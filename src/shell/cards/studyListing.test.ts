import { expect, test } from 'vitest'
import { mapMarketListing, personalStudyCursor, personalStudyDelivery } from './studyListing'

test.each([
  [{ deliveryType: 2, freightType: 4 }, '仅自提'],
  [{ deliveryType: 1, freightType: 1 }, '快递包邮'],
  [{ deliveryType: '3', freightType: '2' }, '运费到付 · 支持自提'],
  [{ deliveryType: 1, freightType: 3, fixedFreight: 6.5 }, '快递 ¥6.50'],
  [{}, '支持快递'],
])('%o is delivered as "%s"', (listing, text) => expect(personalStudyDelivery(listing)).toBe(text))

test.each([
  [undefined, '距离未知'],
  [-1, '距离未知'],
  [0.004, '距您<10m'],
  [0.3456, '距您346m'],
  [1.25, '距您1.3km'],
])('%o km away reads "%s"', (distanceKm, text) =>
  expect(mapMarketListing({ distanceKm }).distance).toBe(text),
)

test('a listing with gaps still makes a card', () => {
  expect(mapMarketListing({ id: 'XZ1', productImages: '["a","b"]', salePrice: 5 })).toMatchObject({
    title: '闲置商品',
    price: '5.00',
    originalPrice: '0.00',
    condition: '商品情况未填写',
    cover: expect.stringMatching(/imageId=a$/),
  })
})

test('the cursor is the oldest listing; of the same moment the one that sorts first', () => {
  const item = (id: string, cursorTime?: number, type: string | number = 11) => ({
    id,
    type,
    extendFields: { cursorTime },
  })
  expect(personalStudyCursor([])).toBeUndefined()
  expect(
    personalStudyCursor([item('a', 5), item('c', 3), item('b', 3), item('d', 1, 3), item('e'), item('f', 0)]),
  ).toEqual({
    time: 3,
    id: 'b',
  })
  expect(personalStudyCursor([item('z', 9)], { time: 4, id: 'q' })).toEqual({ time: 4, id: 'q' })
})
