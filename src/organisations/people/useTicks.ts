import { computed, ref, watch } from 'vue'
import { isSuperAdmin, type Person } from './person'

/**
 * What a list of people shows: applications to decide, members to remove, administrators, members to appoint, those who
 * can become the super administrator, or administrators with their pavilions.
 */
export type PeopleMode = 'applications' | 'members' | 'admins' | 'candidates' | 'successors' | 'pavilions'

/** The ticked rows of a list of people, by key. */
export function useTicks(mode: () => PeopleMode, rows: () => readonly Person[]) {
  const checkedArr = ref<string[]>([])

  const keyOf = (row: Person) => String(mode() === 'applications' ? (row.auditKey ?? row.id) : row.userId)
  const isLocked = (row: Person) => (mode() === 'applications' ? row.select === true : isSuperAdmin(row))
  const isTicked = (row: Person) => checkedArr.value.includes(keyOf(row))

  const offered = computed(() =>
    rows()
      .filter((row) => !isLocked(row))
      .map(keyOf),
  )
  const allCheck = computed(
    () => offered.value.length > 0 && offered.value.every((key) => checkedArr.value.includes(key)),
  )

  const tickedRows = () => rows().filter(isTicked)

  // Nobody is removed or decided unseen. Only candidates are collected over several searches.
  watch(offered, (keys) => {
    if (mode() !== 'candidates') checkedArr.value = checkedArr.value.filter((key) => keys.includes(key))
  })

  function toggle(row: Person) {
    if (isLocked(row)) return
    const key = keyOf(row)
    if (mode() === 'successors') checkedArr.value = [key]
    else if (isTicked(row)) checkedArr.value = checkedArr.value.filter((other) => other !== key)
    else checkedArr.value = [...checkedArr.value, key]
  }

  const clear = () => void (checkedArr.value = [])

  function toggleAll() {
    checkedArr.value = allCheck.value ? [] : [...new Set([...checkedArr.value, ...offered.value])]
  }

  return {
    checkedArr,
    allCheck,
    keyOf,
    isLocked,
    isTicked,
    tickedRows,
    toggle,
    toggleAll,
    clear,
  }
}

export type Ticks = ReturnType<typeof useTicks>
