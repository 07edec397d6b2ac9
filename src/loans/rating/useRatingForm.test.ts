// @vitest-environment happy-dom
import { createApp } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { noReply, postJson, type Reply } from '@/foundation/request'
import { pageKey, pageStack, type Page } from '@/runtime/pages'
import { readTakenOrder } from '../shared/takenOrder'
import { useRatingForm } from './useRatingForm'

const leave = vi.hoisted(() => vi.fn())
vi.mock('@/foundation/navigation/useLeaving', () => ({ useLeaving: () => leave }))
vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), postJson: vi.fn() }))
vi.mock('../shared/takenOrder', () => ({ readTakenOrder: vi.fn() }))

function openForm() {
  const page = { query: { id: '1', orderType: 'second' }, handlers: new Map() } as unknown as Page
  ;(pageStack as Page[]).splice(0, 1, page)
  let form!: ReturnType<typeof useRatingForm>
  createApp({ setup: () => ((form = useRatingForm(() => 0)), () => null) })
    .provide(pageKey, page)
    .mount(document.createElement('div'))
  return form
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const refusal = { resultCode: '999999', resultDes: '该订单已评价' }
const unrated = { status: 7 }
const rated = { status: 7, evaluateId: 'PJ1' }

/** Each tap: the answer, and what the order then tells. */
test.each<{ name: string; taps: [Reply, typeof unrated][]; isDone: boolean }>([
  { name: 'a second rating is refused', taps: [[refusal, rated]], isDone: false },
  { name: 'a lost rating has arrived', taps: [[noReply, rated]], isDone: true },
  {
    name: 'a lost rating arrives late, and the next one is refused',
    taps: [
      [noReply, unrated],
      [refusal, rated],
    ],
    isDone: true,
  },
  {
    name: 'a lost rating never arrives, and the next one is refused',
    taps: [
      [noReply, unrated],
      [refusal, unrated],
    ],
    isDone: false,
  },
])('$name', async ({ taps, isDone }) => {
  leave.mockClear()
  const { form, submit } = openForm()
  Object.assign(form, { envScore: 5, serviceScore: 4, content: '书很新' })
  for (const [reply, order] of taps) {
    expect(leave).not.toHaveBeenCalled()
    vi.mocked(postJson).mockResolvedValue(reply)
    vi.mocked(readTakenOrder).mockResolvedValue(order)
    submit()
    await vi.runAllTimersAsync()
  }
  expect(leave).toHaveBeenCalledTimes(isDone ? 1 : 0)
})
