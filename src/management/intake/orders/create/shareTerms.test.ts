import { expect, test } from 'vitest'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { createUserTypeOf, lendingTypesOf, noOwner, sentRemark } from './shareTerms'

test.each<[object | undefined, string]>([
  [{ warehouseType: '4', shareBookFreeType: 2 }, '23'],
  [{ warehouseType: 1, shareBookFreeType: '1' }, '123'],
  [{ warehouseType: 1, shareBookFreeType: 2 }, '13'],
  [undefined, '13'],
])('the pavilion %o offers the lending types %s', (pavilion, types) => {
  expect(lendingTypesOf(pavilion as Pavilion).map(({ value }) => value)).toEqual([...types])
})

test.each([
  ['1', '', '1'],
  [1, 'U1', '2'],
  [2, 'U1', '2'],
  [null, 'U1', '2'],
])('owner type %s with the user "%s" creates as %s', (ownerType, userId, type) => {
  expect(createUserTypeOf({ ownerType } as Pavilion, { ...noOwner, userId })).toBe(type)
})

test('free lending replaces the remark, and any other is cut to its length', () => {
  expect(sentRemark({ shareBookFreeType: '2', remark: '赠书' })).toBe('免费借共享单')
  expect(sentRemark({ shareBookFreeType: '3', remark: '书'.repeat(120) })).toHaveLength(100)
})
