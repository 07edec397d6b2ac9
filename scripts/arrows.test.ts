import { expect, test } from 'vitest'
import { checkTable, objection } from './arrows.js'

const table = { basket: ['loans'], loans: [] }

test.each<[file: string, target: string, allowed: 'always' | 'types' | 'never']>([
  ['basket/a.vue', 'loans/shared/orderLoan', 'always'],
  ['basket/a.vue', 'loans/slip/useLoanSlip', 'never'],
  ['loans/a.vue', 'basket/shared/rows', 'types'],
  ['loans/a.vue', 'payment/sheets/renew.vue', 'always'],
  ['payment/a.vue', 'shell/cards/b', 'always'],
  ['foundation/a.ts', 'shell/cards/b', 'types'],
  ['shell/cards/a.vue', 'loans/shared/orderLoan', 'types'],
  ['shell/cards/a.vue', 'loans/slip/useLoanSlip', 'never'],
  ['shell/tabs/tabContents.ts', 'basket/screen/index.vue', 'always'],
  ['undeclared/a.vue', 'foundation/money', 'never'],
  ['loans/a.vue', '../server/index', 'types'],
  ['loans/a.test.ts', '../server/index', 'always'],
])('%s imports %s: %s', (file, target, allowed) => {
  expect(!objection(file, target, false, table)).toBe(allowed === 'always')
  expect(!objection(file, target, true, table)).toBe(allowed !== 'never')
})

test('a table with a circle or an unknown feature is refused', () => {
  expect(() => checkTable({ a: ['b'], b: ['c'], c: ['b'] })).toThrow('b → c → b')
  expect(() => checkTable({ a: ['b'] })).toThrow('no feature')
  expect(() => checkTable({ a: ['b', 'c'], b: ['c'], c: [] })).not.toThrow()
})
