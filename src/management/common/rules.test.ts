// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { setStorage } from '@/phone/storage'
import { inSameColumn, shelfOfLattice } from './bookShelf'
import { readBookCode } from './keeperCode'
import { labelFault, shelfLineConflict } from './labelSettings'
import { onlyManaged } from './managedPavilions'

test.each([
  ['978-7-02-000220-7', { isbnCode: '978-7-02-000220-7', bookId: '' }],
  ['https://host/scene=42scene=7', { isbnCode: '', bookId: '42' }],
  ['9787020002207-', undefined],
  ['702000220X', undefined],
  ['https://host/scene=', undefined],
])('the scanned text %s', (text, code) => expect(readBookCode(text)).toEqual(code))

test.each([
  ['-1', ['1', '12', '2']],
  ['2,1', ['1', '2']],
  ['12', ['12']],
  [undefined, []],
])('an account of "%s" manages %j', (allowed, codes) => {
  setStorage('belongWarehouseCode', allowed)
  const listed = ['1', '12', '2', ''].map((warehouseCode) => ({ warehouseCode }))
  expect(onlyManaged(listed).map(({ warehouseCode }) => warehouseCode)).toEqual(codes)
})

const strict = { demandsText: true, internal: true }
test.each([
  [{ latticeName: '' }, {}, undefined],
  [{ latticeName: '' }, strict, '请输入标签文字'],
  [{ latticeName: 'Pagora' }, { demandsText: true }, undefined],
  [{ latticeName: 'Pagora' }, strict, '标签文字不可设置为Pagora'],
  [{ latticeName: '书', bookFreeLatticeName: '一二三四五六七' }, {}, '标签名称长度不能超过6个字符'],
  [{ latticeName: '', showLatticeType: '1', sharePrintlnType: 2 }, strict, shelfLineConflict],
  [{ latticeName: '书', showLatticeType: 1 }, strict, undefined],
])('the label %j under %j: %s', (label, rules, fault) => expect(labelFault(label, rules)).toBe(fault))

test.each([
  [{ shelfLattices: 2 }, 'a1', 'c3', true],
  [{ shelfLattices: 2 }, 'a1', 'b1', false],
  [{ shelfLattices: 2 }, 'a1', 'unloaded1', true],
  [{ createShelfType: '2' }, 'a1', 'c3', false],
  [{ createShelfType: '1' }, 'a1', 'c3', true],
])('on a shelf %j, %s and %s share a column: %s', (shelf, one, other, same) => {
  const lattices = ['a1', 'b1', 'c3'].map((latticeCode) => ({ latticeCode }))
  expect(inSameColumn(one, other, { shelfCode: 's', ...shelf }, lattices)).toBe(same)
})

test.each(['001-3-1-2', '001-3-2FL', '001-3-2#1F', '001-3#2-1'])('the lattice %s stands on shelf 3', (code) =>
  expect(shelfOfLattice(code)).toBe('001-3'),
)
