import { expect, test, vi } from 'vitest'
import { activityStatus } from '../shared/activity'
import { gone, useOrganiserActions } from './useOrganiserActions'

const { answer } = vi.hoisted(() => ({ answer: vi.fn() }))
vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), postJson: answer }))

test.each([
  ['a success', '000000'],
  ['a refusal', '999999'],
])('the next activity can be asked about while the list is read after %s', async (_, resultCode) => {
  answer.mockResolvedValue({ resultCode })
  let list = (_shown: { status: number }) => {}
  const read = () => new Promise<{ status: number }>((resolve) => (list = resolve))
  const { menuOf, dialog } = useOrganiserActions('pavilion', '001', { read, done: () => {} })
  const askToCancel = (id: string) =>
    menuOf({ id }, 2)
      .find(({ name }) => name === '取消活动')!
      .act()

  askToCancel('A')
  const taken = dialog.value.onModalBtn('confirm')
  await vi.waitFor(() => expect(dialog.value.moduleshow).toBe(false))
  askToCancel('B')
  list({ status: 5 })
  await taken
  expect(dialog.value).toMatchObject({ moduleshow: true, busy: false })
  dialog.value.onModalBtn('confirm')
  expect(answer).toHaveBeenLastCalledWith(expect.any(String), { id: 'B' })
})

test('whoever may neither delete an activity nor read it is not told that it was deleted', async () => {
  answer.mockResolvedValue({ resultCode: '999999' })
  const done = vi.fn()
  const { menuOf, dialog } = useOrganiserActions('pavilion', '001', { read: async () => gone, done })
  menuOf({ id: 'A' }, activityStatus.ended)
    .find(({ name }) => name === '删除活动')!
    .act()
  await dialog.value.onModalBtn('confirm')
  expect(done).not.toHaveBeenCalled()
})
