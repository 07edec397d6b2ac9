import { expect, test } from 'vitest'
import { beanReward } from './beanReward'
import { loanReminder, ownVerified } from './reminder'
import { readParam } from './waitingMessages'

test.each([
  [[], undefined],
  [[{ status: 10 }, { status: 17 }], '您有待赔偿的借阅单,请及时处理!'],
  [[{ status: '18' }], '您有待补缴的借阅单,请及时处理!'],
  [[{ status: 7 }], ''],
])('overdue orders %j are told as "%s"', (orders, text) => {
  expect(loanReminder(orders)?.text).toBe(text)
})

test("only the user's own share orders that are checked count", () => {
  const shares = [
    { id: '1', ownerId: 7, status: '9' },
    { id: '2', ownerId: '8', status: 9 },
    { id: '3', ownerId: '7', status: 8 },
    { id: '', ownerId: '7', status: 9 },
    null,
  ]
  expect(ownVerified(shares, '7').map(({ id }) => id)).toEqual(['1'])
})

test.each([
  [
    { orderType: '1', orderId: 'G1', bookTitle: '某书', reward: 20 },
    '你共享的《某书》已成功上架，20享豆奖励已到账！',
  ],
  [{ orderType: 6, bookName: '《某书》', reward: '', amount: 8 }, '他人借阅《某书》成功，8享豆已到账！'],
  [{ orderType: '6', eventName: '邀请好友', beanAmount: 5 }, '邀请好友，5享豆已到账！'],
  [{ orderType: '6', reward: 0 }, '0享豆已到账！'],
])('the reward %j is told as %s', (param, line) => {
  expect(beanReward(param).line1).toBe(line)
})

test.each([
  ['{"amount":5}', { amount: 5 }],
  [{ amount: 5 }, { amount: 5 }],
  ['{"amount":5,"show":false}', undefined],
  ['{', undefined],
  ['5', undefined],
  [null, undefined],
])('a message with the content %j shows %j', (param, content) => {
  expect(readParam(param)).toEqual(content)
})
