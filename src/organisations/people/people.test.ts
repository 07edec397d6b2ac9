import { describe, expect, it } from 'vitest'
import { nextTick, ref } from 'vue'
import { applyChange, assigneeOf, changeTo, pendingChange } from './admins/assignment'
import type { Person } from './person'
import { useTicks, type PeopleMode } from './useTicks'

describe('ticking people', () => {
  it.each<[PeopleMode, Person[], string[]]>([
    [
      'applications',
      [{ id: 1 }, { id: 2, select: true }, { id: 1, auditKey: 'warehouse:1' }],
      ['1', 'warehouse:1'],
    ],
    [
      'members',
      [
        { userId: 12, userLevel: '1' },
        { userId: 123, userLevel: 3 },
      ],
      ['123'],
    ],
  ])('"all" in mode %s skips the rows that may not be ticked', (mode, rows, keys) => {
    const ticks = useTicks(
      () => mode,
      () => rows,
    )
    ticks.toggleAll()
    expect(ticks.checkedArr.value).toEqual(keys)
    expect(ticks.allCheck.value).toBe(true)
  })

  it.each<[PeopleMode, string[]]>([
    ['members', ['b']],
    ['candidates', ['a', 'b']],
  ])('in mode %s, after a row has left the list, %j stay ticked', async (mode, keys) => {
    const rows = ref([{ userId: 'a' }, { userId: 'b' }])
    const ticks = useTicks(
      () => mode,
      () => rows.value,
    )
    ticks.toggleAll()
    rows.value = rows.value.slice(1)
    await nextTick()
    expect(ticks.checkedArr.value).toEqual(keys)
  })
})

it.each([
  ['A, C', [['A', 'B']], 'A,B', 'C'],
  [null, [['A', 'B']], 'A,B', ''],
  ['A', [[], ['A']], 'A', ''],
  ['A,B', [['B'], []], '', 'A,B'],
])('holding %s and choosing %j saves "%s" and takes "%s"', (warehouseCodes, choices, add, take) => {
  let person = assigneeOf({ userId: 'U1', warehouseCodes })
  for (const chosen of choices) person = applyChange(person, changeTo(chosen, person))
  expect(pendingChange(person)).toEqual({ userId: 'U1', addWarehouseCode: add, deleteWarehouseCode: take })
})
