import { expect, test } from 'vitest'
import { isTitleScene, titleOfScene, titlePictures, titleRent } from '@/foundation/records/bookCategory'
import { placed, shortBookNo } from '@/foundation/records/bookItem'
import { firstOffered, gradeOffers, usedCopies } from '@/foundation/records/fineness'
import { reviewGrade, serviceGrade } from './ratings'
import { speedLabel, stopAt } from '@/foundation/audio/usePlayback'

test('the code of a title leads back to its id', () => {
  const id = 'BJdd8e9f79-20e6-02bf-db29-e6ec8c7792c0'
  const scene = id.slice(2).replaceAll('-', '')
  expect(titleOfScene(scene)).toBe(id)
  expect([scene, '100010008'].map(isTitleScene)).toEqual([true, false])
})

test('used copies by condition', () => {
  const title = {
    secondPrice: 29.85,
    qualifiedStock: 2,
    qualifiedFrozen: 2,
    brandNewStock: 1,
    extremelyNewStock: null,
  }
  const table = ['极新', '较新', '略旧', '全新', '孤本'].map((name, at) => ({
    id: at + 1,
    name,
    disCount: 0.7,
  }))
  const offers = gradeOffers(title, table)
  expect(usedCopies(title)).toBe(1)
  expect(firstOffered(offers)).toBe(3)
  expect(offers[3]).toMatchObject({ count: 1, price: 20.895, miaoshu: '全新图书（未拆塑封）' })
  expect(offers[4]).toEqual(table[4])
  expect(firstOffered(gradeOffers({}, table))).toBe(-1)
})

test('a rent without a discount of its own, and the lowest one', () => {
  expect(titleRent({ rent: 0.5, discount: 0, defaultDiscount: 0.9 }, 1)).toBe('4.50')
  expect(titleRent({ rent: 0.1, discount: 0.5 }, 1)).toBe('2.00')
})

test('every picture once, the covers first', () => {
  const title = { frontImgId: 'a', spineImgId: '', endImgId: 'b', imgGroupId: 'c,a,,d' }
  expect(titlePictures(title)).toEqual(['a', 'b', 'c', 'd'])
})

test('how people find a copy', () => {
  expect(['100010008', '123', '', undefined].map(shortBookNo)).toEqual(['10008', '123', '', ''])
  expect(['A7-3-2-1', 'A7'].map((latticeId) => placed({ latticeId }).latticeId)).toEqual(['3-2-1', 'A7'])
})

test('grades of a score and of a review', () => {
  expect([5.9, 6, 7.9, 8, 9, 10, 11].map(serviceGrade)).toEqual([0, 1, 2, 3, 4, 4, -1])
  expect([2, '10', 3, ''].map(reviewGrade)).toEqual([0, 4, -1, -1])
})

test('the speed under a finger', () => {
  expect([-20, 0, 130, 131, 300, 900].map((x) => stopAt(x, 500))).toEqual([0.5, 0.5, 0.8, 0.8, 1.25, 2])
  expect([1, 1.25, 2].map(speedLabel)).toEqual(['1X', '1.25X', '2.0X'])
})
