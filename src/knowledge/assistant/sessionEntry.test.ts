import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  entriesOf,
  getTimeNow,
  isOver,
  isSessionFull,
  needsSeparator,
  newEntry,
  separator,
  welcome,
} from './sessionEntry'

beforeEach(() => void vi.setSystemTime(new Date(2025, 2, 7, 9, 10, 2)))
afterEach(() => void vi.useRealTimers())

test('the cursor has no leading zeros in its date', () => expect(getTimeNow()).toBe('2025-3-7 09:10:02'))

test('the limits of a session count from one step beyond', () => {
  expect(['09:05:02', '09:05:01'].map((clock) => isOver(`2025-03-07 ${clock}`))).toEqual([false, true])
  const separated = (clock: string) => needsSeparator([separator(`2025-3-7 ${clock}`)])
  expect(['09:00:02', '09:00:01'].map(separated)).toEqual([false, true])
  const start = welcome()
  const full = (length: number) =>
    isSessionFull([
      newEntry('user', '早'),
      start,
      newEntry('answer', '字'.repeat(length - start.content.length)),
    ])
  expect([10_000, 10_001].map(full)).toEqual([false, true])
})

test('history reads oldest first, each session after its time and welcome', async () => {
  const entries = await entriesOf(
    [
      { userId: 'U1', content: '', firstMessageType: '1' },
      { userId: 'system', content: '答', firstMessageType: '2' },
      { userId: 'U1', content: '问', firstMessageType: '1' },
    ],
    async (text) => `<p>${text}</p>`,
  )
  expect(entries.map(({ kind }) => kind).join(' ')).toBe('time welcome user answer time welcome')
  expect(entries[3]).toMatchObject({ content: '<p>答</p>', copyContent: '答' })
})
