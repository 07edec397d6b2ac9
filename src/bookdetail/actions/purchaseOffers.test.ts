import { expect, test } from 'vitest'
import type { PavilionStockRow } from '@/foundation/records/bookItem'
import type { StudyPurchaseRow } from '../studyInventory'
import {
  offeredCopies,
  purchaseOptions,
  sortOffers,
  warehouseOffer,
  type PurchaseOffer,
} from './purchaseOffers'

const discounts = [
  { id: 1, name: '极新', disCount: 0.7 },
  { id: 2, name: '较新', disCount: 0.7 },
  { id: 3, name: '略旧', disCount: 0 },
]

const offer = (warehouse: string, given: Partial<PavilionStockRow>) => {
  const row = { warehouse, warehouseCode: warehouse, ...given } as PavilionStockRow
  return warehouseOffer(row, purchaseOptions(row, 25.55, discounts))
}

test('a pavilion offers what is left of each grade, from its lowest price on', () => {
  expect(offer('A', { extremelyNewStock: 2, extremelyNewFrozen: 2 })).toBeUndefined()
  expect(offer('A', { relativelyNewStock: 1 })).toMatchObject({
    price: '17.89',
    priceFrom: false,
    conditionName: '较新',
  })
  // Grades of one price are still grades to choose from; without a discount the full price counts.
  expect(offer('A', { extremelyNewStock: 1, relativelyNewStock: 1 })).toMatchObject({
    priceFrom: false,
    conditionName: '',
  })
  expect(offer('A', { brandNewStock: 1, qualifiedStock: 1, relativelyNewStock: 3 })).toMatchObject({
    price: '17.89',
    priceFrom: true,
    options: [
      { status: 4, price: '25.55' },
      { status: 2, price: '17.89', stock: 3 },
      { status: 3, price: '25.55' },
    ],
  })
})

test('offers are sorted by distance or price; an unknown distance is no short one', () => {
  const study = {
    sourceType: 'study',
    warehouse: 'S',
    price: '9.00',
    stock: 4,
    distanceValue: 1.5,
  } as StudyPurchaseRow
  const offers = [
    offer('unknown', { distance: null, qualifiedStock: 1 })!,
    offer('far', { distance: 3, relativelyNewStock: 1 })!,
    offer('near', { distance: 0.4, relativelyNewStock: 1 })!,
    study,
  ] satisfies PurchaseOffer[]
  const names = (sorted: PurchaseOffer[]) => sorted.map(({ warehouse }) => warehouse).join(' ')
  expect(names(sortOffers(offers, 'distance', false))).toBe('near S far unknown')
  expect(names(sortOffers(offers, 'price', false))).toBe('S far near unknown')
  expect(names(sortOffers(offers, 'price', true))).toBe('unknown far near S')
  expect(offeredCopies(offers)).toBe(7)
})
