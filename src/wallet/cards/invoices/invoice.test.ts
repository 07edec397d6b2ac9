import { expect, test } from 'vitest'
import { invoiceFault, progressOf, startForm, type InvoiceForm } from './invoice'

const form = (given: Partial<InvoiceForm>) => ({
  ...startForm(undefined, true),
  invoiceRise: '林间',
  receiptPhone: '13800000001',
  receiptEmail: 'lin@example.com',
  ...given,
})
const company = { riseType: 2, dutyParagraph: '9137' }

test.each([
  [{}, undefined],
  [{ invoiceRise: '', receiptPhone: '' }, '发票抬头不能为空'],
  [{ receiptPhone: '138' }, '请输入正确的收票人手机号'],
  [{ receiptEmail: 'lin.example.com' }, '请输入正确的收票人邮箱'],
  [{ ...company, receiptEmail: 'lin.example.com' }, undefined],
  [{ ...company, dutyParagraph: '' }, '税号不能为空'],
  [{ ...company, receiptPhone: '' }, '收票人手机号不能为空'],
  [{ ...company, receiptEmail: '' }, '收票人邮箱不能为空'],
  [{ ...company, invoiceType: 2, receiptPhone: '', receiptEmail: '' }, undefined],
])('%o: %s', (given, fault) => {
  expect(invoiceFault(form(given))).toBe(fault)
})

test.each([
  [2, false, 1],
  [2, true, 2],
  [-1, false, -1],
])('a remembered kind %i, physical cards %s, starts as %i', (invoiceType, physical, kind) => {
  expect(startForm(form({ invoiceType }), physical).invoiceType).toBe(kind)
})

test.each([
  [1, '1', '待开始', '支付订单后我们将尽快为您开票'],
  ['1', '6', '待开票', '我们将尽快开票，请您耐心等待'],
  [5, '6', '已作废', undefined],
])('invoice state %s of an order in state %s', (status, orderStatus, name, text) => {
  expect(progressOf({ status, invoiceType: 1 }, orderStatus)).toEqual({ name, text })
})
