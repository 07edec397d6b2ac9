import { expect, it } from 'vitest'
import { filterListings } from '@/shell/cards/studyListing'
import { noFilters, priceRangeFault, saleProductOf, studyIdentity, studyState } from './personalBookstore'

it.each([
  [{ id: 'S', businessStatus: 1, riskStatus: '3' }, {}, true, 'restricted'],
  [{ id: 'S', businessStatus: '3' }, {}, false, 'closed'],
  [{ id: 'S', businessStatus: 2 }, {}, false, 'resting'],
  [{ id: 'S', businessStatus: 1 }, { studyStatus: 'closed' }, false, 'active'],
  [{ businessStatus: 3 }, { businessStatus: 2 }, false, 'restricted'],
  [{}, { personalStudyStatus: 0, roomStatus: 3 }, false, 'resting'],
  [{}, { studyStatus: 'closed' }, true, 'active'],
  [{}, {}, false, 'active'],
])('the study %o of the reader %o, seen by its owner: %s, is %s', (study, reader, isOwner, state) => {
  expect(studyState(study, reader, isOwner)).toBe(state)
})

it.each([
  [{ bookstoreName: '木屋' }, { roomName: '旧名' }, '存的', '木屋'],
  [{}, { roomName: '旧名' }, '存的', '存的'],
  [{}, { roomName: '旧名', userName: '阿木' }, undefined, '旧名'],
  [{}, { userName: '阿木' }, undefined, '阿木的个人书房'],
  [{}, { userName: '阿木书房' }, undefined, '阿木书房'],
  [{}, { userName: null }, undefined, '个人的个人书房'],
])('the study %o of %o, stored as %s, is called %s', (study, reader, stored, name) => {
  expect(studyIdentity(study, reader, stored).name).toBe(name)
})

const goods = [
  {
    id: 'a',
    listingType: 2,
    deliveryType: 1,
    conditionLevel: 1,
    salePrice: 30,
    createTime: '2024-03-01 09:00:00',
  },
  { id: 'b', listingType: 3, deliveryType: 3, conditionLevel: 2, salePrice: 9.5, createTime: null },
  {
    id: 'c',
    listingType: null,
    deliveryType: 2,
    conditionLevel: 2,
    salePrice: 100,
    createTime: '2024-11-01 09:00:00',
  },
] as const

it.each([
  ['图书', {}, 'a'],
  ['其它', {}, 'c'],
  ['全部', { delivery: '支持自提' }, 'bc'],
  ['全部', { delivery: '支持快递', condition: '较新' }, 'b'],
  ['全部', { minPrice: '9.5', maxPrice: '30' }, 'ab'],
  ['全部', { minPrice: '30', maxPrice: '20' }, ''],
  ['全部', { minPrice: '很多' }, 'abc'],
  ['全部', { sort: '最新发布' }, 'cab'],
  ['全部', { sort: '价格从低到高' }, 'bac'],
  ['全部', { sort: '价格从高到低' }, 'cab'],
])('%s with %o shows the goods "%s"', (category, filters, ids) => {
  const shown = filterListings(goods.map(saleProductOf), category, { ...noFilters(), ...filters })
  expect(shown.map(({ id }) => id).join('')).toBe(ids)
})

it.each([
  ['', '', undefined],
  ['9', '10', undefined],
  ['-1', '', '请输入正确的价格区间'],
  ['', '1..2', '请输入正确的价格区间'],
  ['30', '20', '最低价不能高于最高价'],
])('the price range from "%s" to "%s": %s', (minPrice, maxPrice, fault) => {
  expect(priceRangeFault({ minPrice, maxPrice })).toBe(fault)
})
