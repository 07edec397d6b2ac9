import { expect, it, vi } from 'vitest'
import { setAppInFront } from '@/runtime/appEvents'
import { asker } from '@/runtime/asker'
import { scanCode } from './scanner'

vi.mock('./desk/scanner', () => ({
  async scanCode() {
    // A phone's own scanner covers the app.
    setAppInFront(false)
    setAppInFront(true)
    return '9787020002207'
  },
}))

it('whoever has scanned a code waits for what is asked about it', async () => {
  expect(asker().kind).toBe('page')
  expect(await scanCode()).toBe('9787020002207')
  expect(asker().kind).toBe('person')
})
