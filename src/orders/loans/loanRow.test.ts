import { expect, test } from 'vitest'
import { checkNotice, dueText, rowActions, type ListedLoan } from './loanRow'

const loan = (given: Partial<ListedLoan>) =>
  ({ status: '4', time: 30, renewalsTime: 0, ...given }) as ListedLoan
const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toLocaleString('sv')

test.each<[Partial<ListedLoan>, string[]]>([
  [{}, ['buyOut', 'renew', 'giveBack']],
  [{ vipType: '3', time: 1 }, ['giveBack']],
  [{ status: 1 }, ['pay']],
  [{ status: '20', collectType: 2 }, ['take']],
  [{ status: 25 }, ['confirmArrival']],
  [{ status: 10, compensateFee: 5 }, []],
  [{ status: 13, evaluateId: 'PJ1' }, []],
])('the buttons of %j', (given, actions) => expect(rowActions(loan(given))).toEqual(actions))

test.each<[Partial<ListedLoan>, string | undefined]>([
  [{ calculateOverdueDay: -3 }, '逾期3天'],
  [{ calculateOverdueDay: 0 }, '今日到期'],
  [{ calculateOverdueDay: 5 }, '剩余5天'],
  [{}, undefined],
  [{ status: 7, calculateOverdueDay: -3 }, undefined],
  [{ yuqi: false, deadline: inDays(2.5), calculateOverdueDay: 9 }, '剩余2天'],
  [{ yuqi: false, deadline: inDays(0.5) }, '今日到期'],
  [{ yuqi: true, deadline: inDays(-1.5), overdueDay: '1' }, '逾期1天'],
  [{ yuqi: true, deadline: inDays(-1.5) }, '逾期2天'],
])('due text %#', (given, text) => expect(dueText(loan(given))?.text).toBe(text))

test.each<[Partial<ListedLoan>, string | undefined]>([
  [{ status: 10, checkUnqualified: 2, depositReturnType: '1' }, '2本图书核验异常，需赔偿处理'],
  [{ status: 13, checkUnqualified: 2, depositReturnType: '1', checkWarnNum: 1 }, '2本图书核验异常'],
  [{ status: 10, checkUnqualified: 2, depositReturnType: '2', checkWarnNum: 1 }, undefined],
  [{ status: 10, checkUnqualified: 0, checkWarnNum: 1 }, '1本图书核验异常'],
  [{ status: 7, checkWarnNum: 1 }, undefined],
])('the check of %j', (given, text) => expect(checkNotice(loan(given))?.text).toBe(text))
