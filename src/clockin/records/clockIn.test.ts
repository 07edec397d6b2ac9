import { expect, test, vi } from 'vitest'
import { getData } from '@/foundation/request'
import { getClockDate, publishedOn, rewrapped, wrapped } from './clockIn'

vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), getData: vi.fn() }))

test.each([
  ['茶馆', '《茶馆》'],
  ['《茶馆', '《茶馆》'],
  ['《读《论语》》', '《读《论语》》'],
  ['《A》@@@@B', '《A》@@@@《B》'],
  ['《》', ''],
  ['', ''],
])('the typed title %s is stored as %s', (typed, stored) => expect(rewrapped(typed)).toBe(stored))

test('a stored title keeps its own brackets', () => {
  expect(wrapped('读《论语》@@@@茶馆')).toBe('读《论语》@@@@《茶馆》')
})

test('the date of publishing', () => {
  expect(['2024-03-05 08:30:00', null, ''].map(publishedOn)).toEqual(['2024年03月05日 星期二', '', ''])
})

test('a month with two clock-ins a day is marked whole', async () => {
  const rows = Array.from({ length: 40 }, (_, at) => ({ createTime: `2024-03-${20 - (at >> 1)} 08:00:00` }))
  for (const list of [rows.slice(0, 31), rows.slice(31)])
    vi.mocked(getData).mockResolvedValueOnce({ resultCode: '000000', data: { list } })
  expect((await getClockDate())?.size).toBe(20)
  expect(getData).toHaveBeenCalledTimes(2)
})
