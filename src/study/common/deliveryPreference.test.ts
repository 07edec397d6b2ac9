import { expect, test } from 'vitest'
import {
  bookstoreDeliveryPreference,
  deliveryPreference,
  deliveryPreferenceText,
  deliverySettingsPayload,
  listingDeliveryFields,
  listingDeliveryPreference,
  publishedBundleDeliveryPreference,
} from './deliveryPreference'
import { checkoutDeliveryText, detailFreightText, goodsDeliveryText } from './deliveryTexts'

test.each([
  [{ method: 0, fixedFreight: '8' }, [1, 1, 0], '快递配送 · 包邮'],
  [{ method: 0, pickup: true }, [3, 1, 0], '快递配送 · 包邮 · 支持自提'],
  [{ method: '2', fixedFreight: '08' }, [1, 3, 8], '快递配送 · 邮费¥8.00'],
  [{ method: 2, pickup: true, fixedFreight: 12.5 }, [3, 3, 12.5], '快递配送 · 邮费¥12.50 · 支持自提'],
  [{ method: 3, pickup: true }, [2, 4, 0], '买家自提'],
])('%o goes to the server as %j and comes back', (draft, [deliveryType, freightType, fixedFreight], text) => {
  expect(deliverySettingsPayload(draft)).toEqual({ deliveryType, freightType, fixedFreight })
  const listing = listingDeliveryFields(draft)!
  expect(listing.fixedFreight).toBe(fixedFreight || null)
  expect(listingDeliveryPreference(listing)).toEqual(deliveryPreference(draft))
  expect(deliveryPreferenceText(draft)).toBe(text)
})

test.each([
  ...['0', '0.001', '100000000', '-5', '8.', '.5', null].map((fixedFreight) => ({ method: 2, fixedFreight })),
  { method: 3, pickup: false },
  { method: 1 },
  { method: null },
])('%o is no choice', (draft) => expect(deliveryPreference(draft)).toBeNull())

test('defaults come only from pairs that the app writes', () => {
  expect(bookstoreDeliveryPreference({ defaultDeliveryType: 2, defaultFreightType: 1 })).toBeNull()
  const bundle = { listingType: 3, listingStatus: 4, deliveryType: 1 } as const
  expect(
    publishedBundleDeliveryPreference([
      { ...bundle, listingType: 1, freightType: 1 },
      { ...bundle, freightType: 2 },
      { ...bundle, freightType: 3, fixedFreight: 6 },
    ]),
  ).toEqual({ method: 2, pickup: false, fixedFreight: '6.00' })
})

test.each([
  [
    { deliveryType: 3, freightType: '3', fixedFreight: 8 },
    '固定邮费 ¥8 · 支持自提',
    '运费 ¥8.00',
    '快递配送 · 运费 ¥8.00',
  ],
  [{ deliveryType: 2, freightType: 4 }, '仅支持自提', '无需邮寄', '无需邮寄'],
  [{}, '支持快递', '包邮', '快递配送 · 包邮'],
])('each page words %o in its own way', (listing, ...texts) =>
  expect([goodsDeliveryText, detailFreightText, checkoutDeliveryText].map((text) => text(listing))).toEqual(
    texts,
  ),
)
