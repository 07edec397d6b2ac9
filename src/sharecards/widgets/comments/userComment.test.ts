// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { commentLevel } from './commentLevel'
import { formatTime, showReplyTo, targetOf, type UserComment } from './userComment'

const written = '2024-03-07 08:00:00'
const [minute, hour, day] = [60_000, 3_600_000, 86_400_000]

test.each([
  [-hour, '刚刚'],
  [minute - 1, '刚刚'],
  [minute, '1分钟前'],
  [day - 1, '23小时前'],
  [30 * day - 1, '29天前'],
  [30 * day, '03-07'],
])('a comment %i ms old reads %s', (age, text) => {
  expect(formatTime(written, new Date(2024, 2, 7, 8).getTime() + age)).toBe(text)
})

test('a time that cannot be read is shown as it is', () => {
  expect([formatTime('昨天'), formatTime(''), formatTime(null)]).toEqual(['昨天', '', ''])
})

test('only the four kinds of content take comments', () => {
  expect(targetOf(7, 4)).toEqual({ targetId: '7', targetType: '4' })
  expect([targetOf('7', 5), targetOf('', 1), targetOf(null, 1)]).toEqual([undefined, undefined, undefined])
})

test.each<[UserComment, boolean]>([
  [{ replyUserName: '阿木', rootId: 1, parentId: '1' }, false],
  [{ replyUserName: '林间', rootId: 1, parentId: 2 }, true],
  [{ replyUserName: '林间' }, false],
  [{ replyUserName: '阿木' }, true],
  [{ rootId: 1, parentId: 2 }, false],
])('%j names whom it answers: %s', (answer, named) => {
  expect(showReplyTo(answer, { userName: '林间' })).toBe(named)
})

function answersOf(record: UserComment, data: unknown) {
  const fetch = vi.fn(async () => Response.json({ resultCode: '000000', data }))
  vi.stubGlobal('fetch', fetch)
  return { fetch, ...commentLevel(targetOf('N', 2)!, { record, depth: 0, root: record }) }
}
afterEach(() => vi.unstubAllGlobals())

const ten = Array.from({ length: 10 }, (_, at) => ({ id: at + 2 }))

test.each([
  [10, { list: ten }, false],
  ['11', { records: ten }, true],
  [11, { rows: ten }, true],
  [11, ten, true],
])('of %s answers ten are read from any form of page', async (replyCount, data, more) => {
  const answers = answersOf({ id: 1, replyCount }, data)
  await answers.toggle()
  expect([answers.rows.value.length, answers.hasMore.value]).toEqual([10, more])
})

test('answers that came with their comment unfold without a request', async () => {
  const answers = answersOf({ id: 1, replies: [{ id: 2 }] }, null)
  await answers.toggle()
  expect([answers.shown.value, answers.rows.value.length]).toEqual([true, 1])
  expect(answers.fetch).not.toHaveBeenCalled()
})

test('an answer that was accepted without an id is not shown twice', async () => {
  const answers = answersOf({ id: 1, replyCount: 1 }, [{ id: 2 }, { id: 3, userId: 7, content: '好' }])
  answers.add({ userId: '7', content: '好' })
  await answers.loadMore()
  expect(answers.rows.value.map(({ key }) => key)).toEqual(['2', '3'])
})
