import { describe, expect, test, vi } from 'vitest'
import { timeText } from '~server/framework/time'
import { actionWord, maskedName, tickerOrder } from './activityInfo'
import type { ActivityPrize, FreePlan } from '@/shell/popups/activityPlan'
import { planNote } from './freePlan'
import { loanBooks, loanTime } from '@/shell/loans/runningLoan'

test.each([
  ['欧阳修', '欧*修'],
  ['陀思妥耶夫', '陀思*耶夫'],
  ['Hemingway', 'He*****ay'],
  ['小满妈妈', '小满*妈'],
  ['林间', '林间'],
  ['', ''],
])('%s is called %s', (name, masked) => {
  expect(maskedName(name)).toBe(masked)
})

test('the ticker takes up to 99 entries, each once', () => {
  const entries = Array.from({ length: 150 }, (_, id) => id)
  expect(new Set(tickerOrder(entries)).size).toBe(99)
  expect(tickerOrder(entries.slice(0, 10)).sort()).toEqual(entries.slice(0, 10))
  expect([1, 2, 3, 4, 5].map((type) => actionWord({ type }))).toEqual([
    '共享了',
    '借阅了',
    '归还了',
    '共享了',
    '',
  ])
})

describe('a running loan', () => {
  const due = (seconds: number, status = 4) => {
    const now = new Date(2026, 4, 1, 12).getTime()
    vi.useFakeTimers({ now })
    const left = loanTime({ id: '1', status, deadline: timeText(now + seconds * 1000) })
    vi.useRealTimers()
    return left
  }

  test('tells what is left, and what it is overdue', () => {
    expect(due(93599)).toEqual({ text: '1天1小时', overdue: false })
    expect(due(7500)).toEqual({ text: '2小时5分钟', overdue: false })
    expect(due(0)).toEqual({ text: '不足1分钟', overdue: false })
    expect(due(-30)).toEqual({ text: '不足1分钟', overdue: true })
    expect(due(-90000)).toEqual({ text: '1天1小时', overdue: true })
  })

  test('has no time while its books wait', () => {
    expect(due(7500, 20)).toBeUndefined()
    expect(loanTime({ id: '1', status: 4, deadline: '' })).toBeUndefined()
    expect(loanBooks({ id: '1', status: 4, categoryNames: '红楼梦,浮生六记' })).toBe('《红楼梦,浮生...》')
  })
})

test('the free centre says how long it lasts, or what is missing', () => {
  const note = (from: FreePlan['from'], prize: Partial<ActivityPrize>) =>
    planNote({
      id: '1',
      url: '',
      from,
      newBookImgId: [],
      activityStartTime: '2026-05-01 08:00:00',
      activityEndTime: '2026-06-09 08:00:00',
      activityPrizeBeanList: [{ id: '1', recruitNum: 8, ...prize }],
    })
  const userJoinActivity = { status: 1, recruitNum: 3 }
  expect(note('yueduq', {})).toBe('2026/05/01~2026/06/09')
  expect(note('yueduq', { userJoinActivity, end_time1: ['02', '00', '05'] })).toBe('2天5分')
  expect(note('yueduq', { userJoinActivity, end_time1: ['-1'] })).toBe('')
  expect(note('xinshu', { userJoinActivity })).toBe('还差5个赞')
  expect(note('xinshu', {})).toBe('')
})
