import { expect, test } from 'vitest'
import {
  blankRequest,
  plainNotes,
  requestBody,
  requestFaults,
  shortName,
  withoutEmoji,
} from './orderPurchase'

const buyer = { ...blankRequest(), buyerName: '工会', contactPerson: '林间', contactPhone: '分机 12' }
const volumes = '采购册数仅支持输入整数，且大于0小于9999999999'

test.each<readonly [object, string | undefined]>([
  [{ contactPerson: '' }, '请填写联系人'],
  [{ purchaseType: '1', purchaseFileName: '书单.xls' }, '请上传附件'],
  [{ purchaseType: '2' }, '请选择书单'],
  [{ purchaseType: '2', purchaseBookList: '1' }, '请填写采购套数'],
  [{ purchaseType: '3' }, undefined],
  [{ purchaseType: '3', purchaseNum: '9999999998' }, undefined],
  ...['0', '007', '12a', '9999999999'].map(
    (purchaseNum) => [{ purchaseType: '3', purchaseNum }, volumes] as const,
  ),
])('%o stops at %s', (change, text) => {
  expect(requestFaults({ ...buyer, ...change })[0]?.text).toBe(text)
})

test.each([
  ['1', { purchaseFileId: 'IM1', purchaseFileName: 'a.xls' }],
  ['2', { purchaseBookList: '2', purchaseNum: '5' }],
  ['3', { purchaseNum: '5' }],
])('type %s sends only its own fields', (purchaseType, own) => {
  const all = { purchaseFileId: 'IM1', purchaseFileName: 'a.xls', purchaseBookList: '2', purchaseNum: '5' }
  expect(requestBody({ ...buyer, ...all, purchaseType })).toEqual({ ...buyer, ...own, purchaseType })
})

test('emoji leave the fields, and the notes keep plain text only', () => {
  expect(withoutEmoji('工📚会👨‍👩1️⃣2❤️©𠮷#')).toBe('工会2𠮷#')
  expect(plainNotes('文学：历史、A-1，\n[急]📚')).toBe('文学历史A-1，\n[急]')
})

test('only a name over the limit is cut', () => {
  expect(shortName('0123456789.xlsx', 15, 5, 9)).toBe('0123456789.xlsx')
  expect(shortName('0123456789a.xlsx', 15, 5, 9)).toBe('01234...789a.xlsx')
})
