import { beforeEach, expect, test } from 'vitest'
import { store } from '@/foundation/store'
import { takeQuery, type ShellQuery } from './shellQuery'

beforeEach(() => {
  store.$reset()
  store.setIndexPage(4)
  store.setValue('inviterShareBookNo', 'old')
})

test.each<[Partial<ShellQuery>, tab: number, inviter: string]>([
  [{}, 4, ''],
  [{ state: '3' }, 3, ''],
  [{ state: '0' }, 0, ''],
  [{ isDefaultSelect: 'activity' }, 0, ''],
  [{ state: '9' }, 0, ''],
  [{ scene: 'S123state2' }, 2, 'S123'],
  [{ scene: 'S123' }, 0, 'S123'],
  [{ scene: 'S123state2', state: '1', inviterShareBookNo: 'S7' }, 1, 'S123'],
  [{ inviterShareBookNo: 'S7' }, 4, 'S7'],
])('%j opens tab %i and names "%s" as inviter', (query, tab, inviter) => {
  expect(takeQuery(query)).toBe(tab)
  expect(store.inviterShareBookNo).toBe(inviter)
})
