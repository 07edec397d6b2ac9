import { describe, expect, it, test } from 'vitest'
import {
  calculateRent,
  changeNum,
  fixed,
  formatFixed,
  formatPoints,
  getFixed,
  mul,
  numadd,
  numsub,
  onefixed,
} from './money'

test.each([
  [1.005, 2, '1.01'],
  [2.675, 2, '2.68'],
  [1.0049999, 2, '1.00'],
  [9.995, 2, '10.00'],
  [0.05, 2, '0.05'],
  [3, 2, '3.00'],
  [0.1 + 0.2, 2, '0.30'],
  [-1.005, 2, '-1.01'],
  [-0.004, 2, '-0.00'],
  [1.45, 1, '1.5'],
  [2.5, undefined, '3'],
  [-2.5, 0, '-3'],
  [1e-7, 2, '1e-7'],
  [NaN, 2, '--'],
])('formatFixed(%d, %s) is %s', (value, decimals, text) => {
  expect(formatFixed(value, decimals)).toBe(text)
})

test('amounts are read from the start of their text', () => {
  expect([fixed('12.5元'), onefixed('9.25'), fixed(''), fixed(undefined)]).toEqual([
    '12.50',
    '9.3',
    '--',
    '--',
  ])
})

describe('sums and differences', () => {
  it.each([
    [[0.1, 0.2], '0.30', '-0.10'],
    [[1.005, 2], '3.01', '-1.00'],
    [['12.50', '3.1'], '15.60', '9.40'],
    [[10, 3.33, 1.1], '14.43', '5.57'],
    [[1, 0.005], '1.01', '1.00'],
    [['', 2], '2.00', '-2.00'],
    [[5, null, 1], '6.00', '4.00'],
    [[5, 1, undefined, 2], '8.00', '2.00'],
    [[5, undefined], '--', '--'],
    [[5, 'abc'], '--', '--'],
  ] as const)('%j', ([a, b, ...more], sum, difference) => {
    expect([numadd(a, b, ...more), numsub(a, b, ...more)]).toEqual([sum, difference])
  })
})

test('a product is exact', () => {
  expect([mul(0.1, 3), mul(1.15, 100), mul('19.99', 0.8)]).toEqual([0.3, 115, 15.992])
})

test.each([
  [1234567.891, '1,234,567.89'],
  [-1234.5, '-1,234.50'],
  ['123456', '123,456.00'],
  [999, '999.00'],
  ['', '0.00'],
  ['abc', '0.00'],
])('changeNum(%j) is %s', (amount, text) => expect(changeNum(amount)).toBe(text))

test.each([
  [12.5, '12.5'],
  ['12.50', '12.5'],
  ['0.00', '0'],
  [' 30.0 ', '30'],
  [100, '100'],
  [0, '0'],
  [null, '0'],
  [NaN, '0'],
  ['很多', '很多'],
])('formatPoints(%j) is %s', (points, text) => expect(formatPoints(points)).toBe(text))

test.each([
  [12345, '1.2w'],
  [10000, '1.0w'],
  [9999, '10.0k'],
  ['1000', '1.0k'],
  [999, 999],
  [0, 0],
  ['', ''],
])('getFixed(%j) is %s', (count, text) => expect(getFixed(count)).toBe(text))

test.each([
  [[0.5, 0.8, 1], '4.00'],
  [[0.33, 0.9, 0.8], '2.40'],
  [['0.57', 0.5, 1], '2.90'],
  [[0.15, 1, 1], '2.00'],
  [[0.5, null, null, null], '5.00'],
  [[0], '2.00'],
  [[undefined], '--'],
  [[null, 0.8], '--'],
  [[5, 0.85, 0.8, 1], '4.25'],
  [[1, 1, 1, 30, 3.5, true], '3.50'],
  [[1, 1, 1, 30, '1', true], '2.00'],
] as [Parameters<typeof calculateRent>, string][])('calculateRent(%j) is %s', (given, price) => {
  expect(calculateRent(...given)).toBe(price)
})
