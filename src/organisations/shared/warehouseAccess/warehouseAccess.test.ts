import { expect, test } from 'vitest'
import { emailDomains, memberLoanDays, joinWay, type WarehouseAccess } from './warehouseAccess'

const open = { joinType: 1, applyJoinVerityType: '2' }

test.each<[WarehouseAccess, string]>([
  [{}, '书阁暂未开放申请加入'],
  [{ settings: { ...open, joinType: '0' } }, '书阁暂未开放申请加入'],
  [{ settings: { joinType: '1' } }, '书阁及所属组织均未配置加入审核方式'],
  // Who waits for an answer is told so, whatever the rules have become.
  [{ application: { status: 1 }, settings: { joinType: '0' } }, '申请已提交，等待审核'],
  [{ application: { status: '3' }, settings: open }, 'phone'],
  [{ settings: { ...open, applyJoinVerityType: 1 } }, 'review'],
  [{ settings: { ...open, applyJoinVerityType: '3' } }, 'email'],
])('%j leads to %s', (access, outcome) => {
  const next = joinWay(access)
  expect('way' in next ? next.way : next.refusal).toBe(outcome)
})

test('e-mail domains come in any writing', () => {
  expect(emailDomains('a.cn，@b.cn； c.cn')).toEqual(['@a.cn', '@b.cn', '@c.cn'])
  expect(emailDomains()).toEqual([])
})

test('a pavilion without e-mail domains offers none', () => expect(emailDomains(null)).toEqual([]))

test.each([
  [{}, 30],
  [{ maxBorrowTime: 14, initBorrowTime: null }, 14],
  [{ initBorrowTime: '60', maxRenewDay: '45' }, 45],
  [{ initBorrowTime: 20, maxBorrowTime: '', maxRenewDay: 0 }, 20],
])('a loan by the rules %o lasts %d days', (rules, days) => expect(memberLoanDays(rules)).toBe(days))
