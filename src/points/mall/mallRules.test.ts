// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { imgHttp } from '@/foundation/format/images'
import { filterFields, noFilter, type MallFilter } from './mallQuery'
import { formatProductBrief } from './productBrief'
import { redeemWarehouseCode } from './productStock'

test.each<[Partial<MallFilter>, object]>([
  [{ price: { min: '50', max: '' } }, { minCashPrice: 50 }],
  [{ price: { min: '', max: '80.5' } }, { minCashPrice: 0, maxCashPrice: 80.5 }],
  [{ price: { min: '-1', max: '贵' } }, {}],
  [
    { price: { preset: 'r3', min: '', max: '' }, pay: 'cash' },
    { minCashPrice: 500, isPointsExchange: 2 },
  ],
  [{ points: { min: '1.9', max: '多' } }, { minPointsRequired: 1 }],
  [{ points: { preset: 'p1', min: '', max: '' } }, { minPointsRequired: 0, maxPointsRequired: 1000 }],
])('the filter %j asks for %j', (filter, fields) => {
  expect(filterFields({ ...noFilter(), ...filter })).toEqual(fields)
})

test.each([
  [
    [
      [3, 3],
      [3, 2],
    ],
    '1',
  ],
  [
    [
      [0, 0],
      [3, 3],
    ],
    '1',
  ],
  [[[0, 0]], ''],
])('with stock and sales %j the redeem takes pavilion "%s"', (figures, code) => {
  const rows = figures.map(([totalStock, soldQuantity], index) => ({
    warehouseCode: String(index),
    totalStock,
    soldQuantity,
  }))
  expect(redeemWarehouseCode(rows)).toBe(code)
})

test('a plain description keeps its lines', () => {
  expect(formatProductBrief(' 宽 < 5\r\n\n 高 ')).toBe('<div>宽 &lt; 5</div><div>高</div>')
})

test.each([
  ['/a1', `${imgHttp()}a1`],
  ['/sso/image/download?imageId=a%2F1&w=2', `${imgHttp()}a%2F1`],
  ['HTTPS://example.com/a.png', 'HTTPS://example.com/a.png'],
])('the picture %s of a description is loaded from %s, at no fixed width', (source, address) => {
  const html = formatProductBrief(`<img src="${source}" style="width:900px">`)
  expect(html).toContain(`src="${address}"`)
  expect(html).not.toContain('900px')
})
