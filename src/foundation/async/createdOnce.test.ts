import { beforeEach, expect, test, vi } from 'vitest'
import { showModal } from '@/runtime/overlays'
import { fetchWithin } from '@/phone/network'
import { post } from '../request'
import { createdOnce } from './createdOnce'

vi.mock('@/runtime/overlays', async (original) => ({ ...(await original<object>()), showModal: vi.fn() }))
vi.mock('@/runtime/pages', () => ({ topPage: () => undefined, openPage: vi.fn() }))
vi.mock('@/phone/network', () => ({ fetchWithin: vi.fn() }))

const ok = { resultCode: '000000', data: { id: 'new' } }
const refusal = { resultCode: '999999' }
const noReply = { resultCode: 'NETWORK_ERROR' }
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
  { name: 'takes over what has arrived', first: undefined, lookup: [found], sent: 1, gives: found },
  { name: 'does so for studies too', first: noReply, lookup: [found], sent: 1, gives: found },
  { name: 'sends what has not arrived', first: undefined, lookup: [none], sent: 2, gives: ok },
  { name: 'waits while nothing answers', first: undefined, lookup: [undefined], sent: 1, gives: undefined },
  {
    name: 'asks when the look-up is refused',
    first: undefined,
    lookup: [refusal],
    asked: true,
    sent: 1,
    gives: undefined,
  },
  { name: 'asks when nothing can tell', first: undefined, asked: true, sent: 1, gives: undefined },
  { name: 'obeys the user', first: undefined, confirms: true, asked: true, sent: 2, gives: ok },
  {
    name: 'never passes changes off as saved',
    first: undefined,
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

test('a lapsed login is a refusal, although its caller gets no reply', async () => {
  const answer = (body: object) =>
    vi.mocked(fetchWithin).mockResolvedValueOnce(new Response(JSON.stringify(body)))
  const create = createdOnce((body: object) => post('/client/problemFeedback/add', body, true))
  answer({ resultCode: '999999', resultDes: '未登录' })
  expect(await create({})).toBeUndefined()
  answer(ok)
  expect(await create({})).toEqual(ok)
  expect(showModal).not.toHaveBeenCalled()
})
