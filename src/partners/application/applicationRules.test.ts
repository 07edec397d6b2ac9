import { expect, test } from 'vitest'
import type { JoinApply } from '../shared/bookWarehouseJoinApply'
import { coBuildingFaults, ownerFields, shopFaults } from './applicationRules'

const good: JoinApply = {
  warehouse: '林间书店',
  province: '山东省',
  address: '银座大厦',
  contactNumber: '400-123-4567',
  workTime: '全天',
  introduction: '旧书',
  backImage: 'IM1',
  personName: '林间',
  personNumber: '13800000001',
  ownerType: '2',
  warehouseBookType: '2',
}

test.each<[JoinApply, string[]]>([
  [{ personName: '', personNumber: '' }, []],
  [{ backImage: '', introduction: null }, ['introduction', 'backImage']],
  [{ address: '历下区阳光小区', contactNumber: '12345678' }, ['address', 'contactNumber']],
  [{ address: '阳光小区', workTime: '' }, ['workTime', 'address']],
])('a shop with %o fails at %o', (change, fields) => {
  expect(shopFaults({ ...good, ...change }).map(({ field }) => field)).toEqual(fields)
})

test.each<[JoinApply, string[]]>([
  [{ backImage: '', introduction: '' }, []],
  [{ ownerType: 1, ownerId: '' }, ['ownerId']],
  [{ warehouseBookType: '1', warehouseNumRemark: '' }, ['warehouseNumRemark']],
  [
    { contactNumber: '1', address: '小区', personMail: 'a+b@c.cn', personNumber: '1' },
    ['personNumber', 'personMail', 'address', 'contactNumber'],
  ],
])('a co-building with %o fails at %o', (change, fields) => {
  expect(coBuildingFaults({ ...good, ...change }).map(({ field }) => field)).toEqual(fields)
})

test('a personal owner drops the organisation that was picked before', () => {
  const picked = { id: 'O1', organizeName: '读书会' }
  expect(ownerFields({ ownerType: '1' }, picked)).toEqual({ ownerId: 'O1', ownerName: '读书会' })
  expect(ownerFields({ ownerType: 2 }, picked)).toEqual({ ownerId: '', ownerName: '' })
})
