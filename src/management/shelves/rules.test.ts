// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { finenessOf } from '../intake/verify/grades'
import { classFields, classTree, noPrices, priceFault, shelfTree } from './books/bookFilters'
import { gradeOfCopy } from './found/copyGrade'
import { isOwnCopy } from './keeperCopy'
import { copyFault, formFault, nextNumber, placeAfterDeletion } from './layout/shelfForm'

const shelves = ['001-2', '001-10', '001-门口'].map((shelfCode) => ({ shelfCode }))
const form = {
  shelfCode: '3',
  warehouseCode: '001',
  createShelfType: '1',
  shelfLayers: '6',
  shelfLattices: '3',
}

test('the proposed shelf number follows the largest numeric one', () => {
  expect([shelves, shelves.slice(2), []].map(nextNumber)).toEqual([11, 1, 1])
})

test.each([
  [{ shelfCode: '', shelfLayers: '' }, undefined, '请输入书架编号'],
  [{ shelfLayers: '', shelfLattices: '0' }, undefined, '请输入书架层数'],
  [{ shelfLayers: '101' }, undefined, '书架层数不能超过100层'],
  [{ shelfLattices: '05' }, undefined, '请输入1-100的整数书架列数'],
  [{ shelfLattices: '100' }, undefined, undefined],
  [{ shelfCode: '10' }, undefined, '当前输入书阁编码已重复'],
  [{ shelfCode: '门口' }, undefined, undefined],
  [{ shelfCode: '2' }, shelves[0], undefined],
  [{ shelfCode: '门口' }, shelves[0], '当前输入书阁编码已重复'],
])('the shelf %j, editing %j: %s', (typed, edited, fault) =>
  expect(formFault({ ...form, ...typed }, shelves, edited)).toBe(fault),
)

test.each([
  ['', '请输入需要新增的书架数量'],
  ['三', '请输入数字'],
  ['0', '新增书架数量需在1-5之间'],
  ['6', '新增书架数量需在1-5之间'],
  ['5', undefined],
])('"%s" copies of a shelf: %s', (count, fault) => expect(copyFault(form, count)).toBe(fault))

test.each([
  [11, [1, 0], [0, 0]],
  [1, [0, 0], [0, 0]],
  [13, [1, 2], [1, 1]],
  [13, [0, 4], [0, 4]],
])('of %i shelves, deleting the one at %j selects %j', (count, [page, position], after) =>
  expect(Object.values(placeAfterDeletion({ page: page!, position: position! }, count))).toEqual(after),
)

test.each([
  [false, ['4', '#1-2'], ['3', '2L']],
  [true, ['001-4', '4#1-2'], ['001-3', '3-2L']],
])('the lattice filter for several pavilions (%s)', (several, ...texts) => {
  const lattices = [
    { shelfCode: '001-3', latticeCode: '001-3-2L' },
    { shelfCode: '001-4', latticeCode: '001-4#1-2' },
  ]
  const tree = shelfTree(lattices, [...lattices, { shelfCode: '001-9', latticeCode: '001-9-1L' }], several)
  expect(tree.map(({ text, children }) => [text, ...children.map((node) => node.text)])).toEqual(texts)
})

test('a classification filters at its own level, also when its parent is not listed', () => {
  const [root, orphan] = classTree([
    { id: '11', parentId: 1, classification: '小说' },
    { id: 1, parentId: -1, classification: '文学', level: 1 },
    { id: 211, parentId: 21, classification: '通史', level: '3' },
  ])
  expect(Object.values(classFields(root!.children[0]))).toEqual(['', '11', ''])
  expect(Object.values(classFields(orphan))).toEqual(['', '', '211'])
})

test.each([
  [{ rentMaxPrice: '5' }, undefined],
  [{ rentMinPrice: '8' }, undefined],
  [{ rentMinPrice: '10', rentMaxPrice: '9' }, '最低借阅金额不能大于最高借阅金额'],
  [{ rentMinPrice: '-1', rentMaxPrice: '-2' }, '最低借阅金额最低不能小于0'],
  [
    { secondHandTransactionMinPrice: '1', secondHandTransactionMaxPrice: '0' },
    '最低二手金额不能大于最高二手金额',
  ],
])('the prices %j: %s', (prices, fault) => expect(priceFault({ ...noPrices, ...prices })).toBe(fault))

test.each([
  [{ ownerOrganizeId: 7 }, { ownerType: '1', ownerId: '7' }, true],
  [{ ownerId: '7' }, { ownerType: 1, ownerId: '7' }, false],
  [{ ownerId: '7' }, { ownerType: 2, ownerId: '7' }, true],
  [{ ownerId: '7', ownerOrganizeId: '7' }, { ownerType: '', ownerId: '7' }, false],
  [{ ownerOrganizeId: '' }, { ownerType: 1, ownerId: '' }, false],
])('the copy of %j belongs to %j: %s', (copy, owner, own) =>
  expect(isOwnCopy({ id: '1', ...copy }, owner)).toBe(own),
)

test.each([
  [{ secondHandFineness: '4' }, 4, 1],
  [{ secondHandFineness: 3, pageQuality: 2 }, 3, 1],
  [{ secondHandFineness: 1, secondHandFinenessType: 2, appearance: 2, pageQuality: 2 }, 2, 2],
  [{ secondHandFineness: 2, secondHandFinenessType: 1, appearance: '5' }, 2, 1],
])('the copy %j is saved unchanged as grade %i with pages %i', (copy, fineness, pageQuality) => {
  const grade = gradeOfCopy({ id: '1', ...copy })
  expect([finenessOf(grade), grade.pageQuality]).toEqual([fineness, pageQuality])
})
