import { expect, test } from 'vitest'
import {
  deliveryOptions,
  normalizeLine,
  readGroups,
  totalsOf,
  unusedPointsText,
  type Choice,
} from './checkout'

const line = (cashPrice: number, pointsRequired = 0) =>
  normalizeLine({ cashPrice, pointsRequired, isPointsExchange: pointsRequired ? '1' : 2 })
const usual: Choice = {
  lines: [line(10, 800)],
  express: false,
  deduct: '2',
  balance: 2000,
  freight: 0,
  canUsePoints: true,
}

test.each<[Partial<Choice>, object, string]>([
  [{}, { payTotal: 10, maxUsable: 800 }, '去选择'],
  [{ balance: 0 }, { usable: false }, '暂无可用'],
  [{ balance: 500 }, { usable: false }, '共500积分，差300积分可抵扣'],
  [{ express: true, freight: 1.1, balance: 910 }, { required: 910, payTotal: 11.1 }, '去选择'],
  [{ lines: [line(19.99, 1999)] }, { maxUsable: 1999 }, '去选择'],
  [{ express: true, canUsePoints: false }, { blocked: true }, '不可抵扣'],
  [{ freight: 6, canUsePoints: false }, { payTotal: 10, required: 800 }, '去选择'],
  [{ lines: [line(10, 1000), line(20)], deduct: '1' }, { payTotal: 20, applied: 1000 }, '去选择'],
  [
    { deduct: '1', fee: { actualAmount: -3, pointsDiscountAmount: 9 } },
    { payTotal: 0, deductYuan: 9 },
    '去选择',
  ],
])('the totals of %j', (given, expected, text) => {
  const choice = { ...usual, ...given }
  expect(totalsOf(choice)).toMatchObject(expected)
  expect(unusedPointsText(totalsOf(choice), choice.balance, false)).toBe(text)
})

test.each([
  [[null], { canPickup: true, canExpress: false }],
  [['1', 2], { canPickup: true, canExpress: true }],
  [['门店自提，邮寄'], { canPickup: true, canExpress: true }],
  [['3', '虚拟快递'], { virtual: true, canExpress: false }],
  [['3', ['2']], { virtual: false, canPickup: false, canExpress: true }],
])('goods that come by %j', (types, options) => {
  const lines = types.map((collectType) => normalizeLine({ extendFields: { collectType } }))
  expect(deliveryOptions(lines)).toMatchObject(options)
})

test('a hand-over may be text, and unreadable text is none', () => {
  const list = [{ categoryId: 'P', time: '3', productName: '', extendFields: { productName: '书签' } }]
  expect(
    readGroups(JSON.stringify([{ warehouse: '泉城', pickupWarehouseCodes: '1，2', list }])),
  ).toMatchObject([
    {
      warehouseName: '泉城',
      pickupWarehouseCodes: ['1', '2'],
      list: [{ productId: 'P', qty: 3, productName: '书签' }],
    },
  ])
  expect(readGroups('[{')).toEqual([])
})
