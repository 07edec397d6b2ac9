import { expect, test } from 'vitest'
import { distanceText, pavilionBadge, pavilionCover } from './bookWarehouse'

test('an organisation’s pavilion is marked as such, whomever its books are for', () => {
  expect(pavilionBadge({ warehouseType: 4, warehouseClassType: 2 })?.name).toBe('内部')
  expect(pavilionBadge({ warehouseType: 2, warehouseClassType: 2 })?.name).toBe('儿童')
  expect(pavilionBadge({ warehouseType: 1, warehouseClassType: 1 })).toBeUndefined()
})

test.each([
  [1.2345, {}, '1.23km'],
  [undefined, {}, '--km'],
  [0, {}, '--km'],
  [undefined, { unknown: '' }, ''],
  [1000.5, { short: true }, '1000+km'],
  [999, { short: true }, '999.00km'],
])('the distance %s is written as "%s"', (distance, form, text) => {
  expect(distanceText(distance, form)).toBe(text)
})

test('the first photo is the cover', () => {
  expect(pavilionCover({ backImage: 'a,b' })).toBe('a')
  expect(pavilionCover({ backImage: '' })).toBe('')
})
