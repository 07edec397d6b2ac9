import { expect, test } from 'vitest'
import { readReasons, reasonsInWords } from '@/foundation/status/reasonLists'
import { countBooks, rejectionFault, rowFault, writeReasons } from './checkRows'
import { finenessOf, gradeOf, gradeRefusal } from './grades'

const good = { categoryName: '边城', depreciationRate: '0.9' }

test('sets and groups count their volumes', () => {
  expect(
    countBooks({ qualifieds: [{ bookNum: 3 }, { bookNum: null }], unqualified: [{ bookNum: '2' }] }),
  ).toBe(6)
})

test.each([
  [[{ categoryName: 'null' }, {}], [], '合格图书中第1本书名未填写'],
  [[good, { categoryName: '呐喊' }], [{}], '合格图书中第2本新旧程度未填写'],
  [[good], [{ reasion: '' }], '不合格图书中第1本不合格类型未选择'],
  [[], [{ reasion: '5', qualifiedImg: null }], '不合格图书中第1本图片未上传'],
])('the first incomplete row stops a commit (%#)', (qualifieds, unqualified, fault) => {
  expect(rowFault({ qualifieds, unqualified })).toBe(`${fault}，请检查后再操作!`)
})

test.each([
  ['5,1', '破损严重、工具类图书'],
  ['4,99@@@@有水渍,缺页', '批注涂改过多、有水渍,缺页'],
  ['@@@@有水渍', '有水渍'],
])('the reasons %s', (reasion, words) => {
  expect(reasonsInWords(reasion)).toBe(words)
  expect(writeReasons(readReasons(reasion))).toBe(reasion)
})

test.each([
  ['', '5', 'photo', '请输入不合格册数'],
  ['00', '5', 'photo', '册数不能为0'],
  ['-1', '5', 'photo', '请输入不合格册数'],
  ['1.5', '5', 'photo', '请输入不合格册数'],
  ['2', '', '', '请选择图片'],
  ['2', '', 'photo', '请选择不合格类型'],
  ['2', '@@@@盗版', 'photo', undefined],
])('rejected books: %j, %j, %j', (count, reasion, photo, fault) => {
  expect(rejectionFault(count, readReasons(reasion), photo)).toBe(fault)
})

test.each([
  [{}, false, 1],
  [{ appearance: 2 }, false, 2],
  [{ appearance: '3' }, false, 3],
  [{ secondHandFinenessType: 1 }, false, 4],
  [{ secondHandFinenessType: '1' }, true, 1],
])('the condition of %j (used only: %s)', (row, usedOnly, fineness) => {
  expect(finenessOf(gradeOf(row, usedOnly))).toBe(fineness)
})

test.each([
  [{ appearance: '4' }, 1, false, '图书过旧，不建议上架'],
  [{ appearance: '5' }, 1, true, '图书不合格，不支持上架'],
  [{ secondHandFinenessType: '1' }, '3', true, '该订单设置了仅现场翻阅，不支持录入全新图书'],
  [{ secondHandFinenessType: '1' }, 2, false, undefined],
])('the refusal of %j', (row, shareBookFreeType, scansOn, text) => {
  expect(gradeRefusal(gradeOf(row, false), shareBookFreeType, scansOn)?.text).toBe(text)
})
