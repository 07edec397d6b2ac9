import { beforeEach, describe, expect, test, vi } from 'vitest'
import { showModal } from '@/runtime/overlays'
import type { Page } from '@/runtime/pages'
import { noReply } from '../request'
import { createdOnce } from './createdOnce'

vi.mock('@/runtime/overlays', async (original) => ({ ...(await original<object>()), showModal: vi.fn() }))
const top = vi.hoisted(() => ({ page: undefined as Page | undefined }))
vi.mock('@/runtime/pages', () => ({ topPage: () => top.page }))
vi.mock('../request', () => import('../request/reply'))

const ok = { resultCode: '000000', data: { id: 'new' } }
const refusal = { resultCode: '999999' }
const found = { resultCode: '000000', data: { id: 'found' } }
const none = { resultCode: '000000', data: undefined }

type Answer = { resultCode: string; data?: { id: string } } | undefined

beforeEach(() => vi.mocked(showModal).mockReset())

/** What the first request is answered, what the look-up then says, and what the second tap sends. */
test.each<{
  name: string
  first: Answer
  lookup?: [Answer]
  text?: string
  confirms?: boolean
  asked?: boolean
  sent: number
  gives: Answer
}>([
  { name: 'sends at once after a refusal', first: refusal, lookup: [found], sent: 2, gives: ok },
  { name: 'sends at once after a success', first: ok, lookup: [found], sent: 2, gives: ok },
  { name: 'takes over what has arrived', first: noReply, lookup: [found], sent: 1, gives: found },
  { name: 'sends what has not arrived', first: noReply, lookup: [none], sent: 2, gives: ok },
  { name: 'waits while nothing answers', first: noReply, lookup: [noReply], sent: 1, gives: undefined },
  {
    name: 'asks when the look-up is refused',
    first: noReply,
    lookup: [refusal],
    asked: true,
    sent: 1,
    gives: undefined,
  },
  { name: 'asks when nothing can tell', first: noReply, asked: true, sent: 1, gives: undefined },
  { name: 'obeys the user', first: noReply, confirms: true, asked: true, sent: 2, gives: ok },
  {
    name: 'never passes changes off as saved',
    first: noReply,
    lookup: [found],
    text: 'changed',
    asked: true,
    sent: 1,
    gives: undefined,
  },
])('$name', async ({ first, lookup, text = 'typed', confirms = false, asked = false, sent, gives }) => {
  vi.mocked(showModal).mockResolvedValue(confirms)
  const send = vi.fn(async (_: { text: string }): Promise<Answer> => ok).mockResolvedValueOnce(first)
  const find = lookup && vi.fn(async () => lookup[0])
  const form = { text: 'typed' }
  const create = createdOnce(send, find)
  await create(form)
  form.text = text
  expect(await create(form)).toEqual(gives)
  expect(send).toHaveBeenCalledTimes(sent)
  expect(showModal).toHaveBeenCalledTimes(asked ? 1 : 0)
  if (find?.mock.calls.length) expect(find).toHaveBeenCalledWith({ text: 'typed' }, expect.any(Number))
})

test('asks nothing before the first try of a body that has no JSON', async () => {
  top.page = {} as Page
  await createdOnce<() => void, object>(async () => ok)(() => {})
  expect(showModal).not.toHaveBeenCalled()
  top.page = undefined
})

describe('asks only about another try of the same entry', () => {
  const pages = { form: {}, another: {} } as unknown as Record<string, Page>
  type Step = [from: string, text: string, answer: Answer, asked: boolean]
  test.each<{ name: string; steps: Step[] }>([
    {
      name: 'the next post after a lost one',
      steps: [
        ['form', 'a note', noReply, false],
        ['another', 'another note', ok, false],
      ],
    },
    {
      name: 'a lost one that is sent from another page',
      steps: [
        ['form', 'a note', noReply, false],
        ['another', 'a note', ok, true],
      ],
    },
    {
      name: 'a form that was accepted and stays open',
      steps: [
        ['form', 'typed', ok, false],
        ['form', 'typed', ok, true],
        ['form', 'changed', ok, false],
        ['another', 'changed', ok, false],
      ],
    },
  ])('$name', async ({ steps }) => {
    vi.mocked(showModal).mockResolvedValue(true)
    const send = vi.fn()
    const create = createdOnce<object, { id: string }>(send)
    for (const [from, text, answer, asked] of steps) {
      top.page = pages[from]
      vi.mocked(showModal).mockClear()
      send.mockResolvedValueOnce(answer)
      expect(await create({ text })).toEqual(answer)
      expect(showModal).toHaveBeenCalledTimes(asked ? 1 : 0)
    }
    top.page = undefined
  })
})
