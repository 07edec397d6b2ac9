import { expect, test } from 'vitest'
import {
  checkedProduct,
  commonModes,
  costOf,
  orderPayload,
  sumsOf,
  type CheckoutProduct,
} from './checkoutProduct'
import { areOrdersOf } from './lostOrders'

test.each<[CheckoutProduct[], string]>([
  [[{ deliveryType: '3' }, { delivery: '支持快递、自送' }], 'express,self'],
  [[{ deliveryType: 3 }, { deliveryType: 2, delivery: '快递' }], 'self'],
  [[{ deliveryType: 1 }, { deliveryType: 2 }], ''],
  [[{}], ''],
  [[], ''],
])('%j can be had by "%s"', (products, modes) => expect(commonModes(products).join()).toBe(modes))

const fixed = { price: '0.1', quantity: 3, freightType: 3, fixedFreight: 5 }
const collect = { price: 10, freightType: '2', fixedFreight: 9 }

test.each<[Parameters<typeof sumsOf>, string]>([
  [
    [[fixed, { ...fixed, fixedFreight: 3.5 }, collect], 'express'],
    '10.60 运费（按件计算） ¥8.50（另有到付） 19.10',
  ],
  [[[collect], 'express', null], '10.00 运费 到付 10.00'],
  [[[fixed], 'self'], '0.30 运费 包邮 0.30'],
  [[[fixed], 'express', 0], '0.00 运费 ¥5.00 5.00'],
])('the sums of %j', (given, sums) => expect(Object.values(sumsOf(...given)).join(' ')).toBe(sums))

test.each([
  [[{ payAmount: 16 }, { payAmount: '9.5', freightAmount: 3.5 }], { goods: '22.00', freight: '3.50' }],
  [[{ productAmount: 10, freightAmount: 6, payAmount: null }], { goods: '10.00', freight: '6.00' }],
  [[{ payAmount: 16 }, { id: 'S2' }], undefined],
  [[], undefined],
])('the orders %j cost %j', (orders, cost) => expect(costOf(orders)).toEqual(cost))

test('a listing must be on sale with enough pieces, and its price replaces the handed one', () => {
  const product = { price: '9.00', quantity: 2 }
  expect(checkedProduct(product, { stock: 1 })).toBeUndefined()
  expect(checkedProduct(product, { stock: 2, listingStatus: 4 })).toBeUndefined()
  expect(checkedProduct(product, { stock: 2 })?.price).toBe(9)
  expect(checkedProduct(product, { stock: 2, salePrice: 12 })?.price).toBe(12)
})

test('an address is sent under whichever names it came', () => {
  const address = {
    addressId: 'A',
    provinceCode: '37',
    regionId: '370102',
    city: '济南市',
    addressDetail: '8号',
  }
  expect(orderPayload([], 'self', '', address)).toMatchObject({
    deliveryType: 2,
    addressId: 'A',
    addressCodes: '37,370102',
    receiverAddress: '济南市8号',
  })
})

test.each<[string, object, boolean | undefined]>([
  ['the same', {}, true],
  ['another quantity', { items: [{ listingId: 'L1', quantity: 1 }] }, false],
  ['a pick-up', { collectType: 2 }, false],
  ['another address', { receiverAddress: '济南市9号' }, undefined],
  ['unread items', { items: null }, undefined],
])('a lost order: %s', (_case, given, found) => {
  const sent = orderPayload([{ id: 'L1', quantity: 2 }], 'express', '', { city: '济南市', address: '8号' })
  const order = {
    items: [{ listingId: 'L1', quantity: '2' }],
    collectType: '1',
    receiverAddress: '济南市8号',
  }
  expect(areOrdersOf([{ ...order, ...given }], sent)).toBe(found)
})
