import { expect, test, vi } from 'vitest'
import { quoteFreight } from '../returnFreight'
import { estimateFreight, getMinimumWeight, showShippingWeight, type ParcelLine } from './parcel'

vi.mock('../returnFreight', async (original) => ({ ...(await original<object>()), quoteFreight: vi.fn() }))

const detail = { order: { id: '1', addressCodes: '11,1101' }, bookstore: { provinceCode: '37' } }
const bundle = { listingType: 2, productWeight: 0.8, quantity: 2 }
const book = { listingType: 1, freightFixedPrice: '30.00' }

test.each<[string, ParcelLine[], quotes: (string | undefined)[], asked: number[][], estimate?: string]>([
  [
    'a bundle and a book are two quotes',
    [bundle, book],
    ['10.10', '8.20'],
    [
      [3, 1.6],
      [4, 30],
    ],
    '18.30',
  ],
  [
    'one failed quote spoils it',
    [bundle, book],
    ['10.10', undefined],
    [
      [3, 1.6],
      [4, 30],
    ],
    undefined,
  ],
  ['weighed books go by weight', [{ ...book, productWeight: '0.35' }], ['8.00'], [[3, 0.35]], '8.00'],
  ['a book without a list price', [bundle, {}], [], [], undefined],
  ['a bundle without a weight', [{ ...book, listingType: 2 }], [], [], undefined],
])('%s', async (_, lines, quotes, asked, estimate) => {
  const quote = vi.mocked(quoteFreight).mockReset()
  for (const fee of quotes) quote.mockResolvedValueOnce(fee)
  expect(await estimateFreight(detail, lines, getMinimumWeight(lines))).toBe(estimate)
  expect(quote.mock.calls.map(([, { numType, bookNum }]) => [numType, bookNum])).toEqual(asked)
})

test('only goods other than single books have a weight to set', () => {
  expect([[bundle, book], [{ productWeight: 1 }]].map(showShippingWeight)).toEqual([true, false])
})
