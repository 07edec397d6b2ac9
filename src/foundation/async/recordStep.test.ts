import { beforeEach, expect, test, vi } from 'vitest'
import { notice, showToast } from '@/runtime/overlays'
import { noReply, type Reply } from '../request'
import { recordStep } from './recordStep'

const stack = vi.hoisted(() => ({ top: 'order' }))
vi.mock('@/runtime/pages', () => ({ topPage: () => stack.top }))
vi.mock('../request', async () => ({
  ...(await import('../request/reply')),
  inPassing: (work: () => unknown) => work(),
}))

const ok = { resultCode: '000000' }
const refusal = { resultCode: '999999', resultDes: '当前订单不可取消' }
const loggedOut = { resultCode: '999999', resultDes: '未登录' }
type Record = 'open' | 'done' | undefined

beforeEach(() => (stack.top = 'order'))

/** Each tap: the answer, what the record then tells, and what was asked, in order. The last toast is what stays. */
test.each<{ name: string; taps: [Reply, Record, string][]; says: string }>([
  { name: 'a success is said before the page reads', taps: [[ok, 'done', 'send done read']], says: '已取消' },
  { name: 'a success outlives an unread record', taps: [[ok, undefined, 'send done read']], says: '已取消' },
  { name: 'a lost step that arrived is done', taps: [[noReply, 'done', 'send read done']], says: '已取消' },
  {
    name: 'a refusal of what is done already is no failure',
    taps: [[refusal, 'done', 'send read done']],
    says: '已取消',
  },
  { name: 'a refusal keeps its text', taps: [[refusal, 'open', 'send read']], says: '当前订单不可取消' },
  {
    name: 'an unread record leaves a refusal a refusal',
    taps: [
      [refusal, undefined, 'send read'],
      [refusal, 'open', 'send read'],
    ],
    says: '当前订单不可取消',
  },
  { name: 'an opened login reads nothing', taps: [[loggedOut, 'open', 'send']], says: '未登录' },
  {
    name: 'what is in doubt is read before it is sent again',
    taps: [
      [noReply, undefined, 'send read'],
      [noReply, undefined, 'read'],
      [noReply, 'done', 'read done'],
    ],
    says: '已取消',
  },
  {
    name: 'what has not arrived is sent again',
    taps: [
      [noReply, undefined, 'send read'],
      [ok, 'open', 'read send done read'],
    ],
    says: '已取消',
  },
  { name: 'doubt is no failure', taps: [[noReply, undefined, 'send read']], says: '网络异常，结果待确认' },
])('$name', async ({ taps, says }) => {
  let reply: Reply
  let record: Record
  let asked: string[]
  const cancel = recordStep({
    async send() {
      asked.push('send')
      if (reply !== ok) showToast(reply.resultDes!)
      return reply
    },
    async read() {
      asked.push('read')
      return record
    },
    isDone: (read) => read === 'done',
    done() {
      asked.push('done')
      showToast('已取消')
    },
  })
  for (const [answer, shown, order] of taps) {
    ;[reply, record, asked] = [answer, shown, []]
    expect(await cancel()).toBe(order.includes('done'))
    expect(asked.join(' ')).toBe(order)
  }
  expect(notice.value?.text).toBe(says)
})

test('a page that the success has left is not read', async () => {
  const read = vi.fn()
  const leave = recordStep({
    send: async () => ok,
    read,
    isDone: () => false,
    done: () => (stack.top = 'list'),
  })
  expect(await leave()).toBe(true)
  expect(read).not.toHaveBeenCalled()
})
