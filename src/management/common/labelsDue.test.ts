// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { showModal } from '@/runtime/overlays'
import { keepLabelsDue, labelCameOut } from './labelsDue'
import { startShelving } from './startShelving'

vi.mock('@/runtime/overlays', async (original) => ({
  ...(await original<object>()),
  showModal: vi.fn(async () => false),
}))

test('several orders are shelved only after a question about every book without a label', async () => {
  keepLabelsDue('S1', { 1: 1, 2: 1 })
  keepLabelsDue('S2', { 3: 1 })
  labelCameOut('1')
  expect(await startShelving(['S1', 'S2'], '001')).toBe(false)
  const content = '2本图书还没有打签，仍要上架吗？'
  expect(showModal).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ content }))
})
