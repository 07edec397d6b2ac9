import { displayCode } from '@/foundation/format/latticeCode'
import { getData, isLost, success } from '@/foundation/request'
import type { LoanOrderItem } from '../loanOrderItem'
import { isEnabled, type BookSmartLock } from './bookSmartLock'

/** How the door of a lattice stands. */
export const door = { closed: 1, opened: 2, failed: 3, opening: 4, none: 5 } as const
export type DoorState = (typeof door)[keyof typeof door]

/** The copies of an order that stand in one lattice. */
export interface LatticeGroup {
  bookLatticeId: string
  /** Without the pavilion. */
  bookLatticeIdLast: string
  /** Of the lattice's enabled lock; empty when there is no door to open. */
  smartLockId: string
  isOpenDoor: DoorState
  children: LoanOrderItem[]
}

const withLock = (group: LatticeGroup, smartLockId = ''): LatticeGroup => ({
  ...group,
  smartLockId,
  isOpenDoor: smartLockId ? door.closed : door.none,
})

/** The copies by lattice, in the order in which the lattices first appear. */
function groupByLattice(items: LoanOrderItem[]): LatticeGroup[] {
  const groups = new Map<string, LatticeGroup>()
  for (const item of items) {
    const bookLatticeId = item.bookLatticeId ?? ''
    const known = groups.get(bookLatticeId)
    if (known) known.children.push(item)
    else {
      const bookLatticeIdLast = displayCode(bookLatticeId)
      const group = { bookLatticeId, bookLatticeIdLast, smartLockId: '', children: [item] }
      groups.set(bookLatticeId, withLock({ ...group, isOpenDoor: door.none }, item.smartLockId ?? ''))
    }
  }
  return [...groups.values()]
}

/**
 * The lattices of an order with their locks; undefined when a lookup got no response. After a refused lookup
 * the `smartLockId` of the copies counts.
 */
export async function findLattices(items: LoanOrderItem[]): Promise<LatticeGroup[] | undefined> {
  const path = '/client/bookSmartLock/querySmartLockByLatticeCode'
  type Known = Pick<BookSmartLock, 'id' | 'status'>
  const groups = groupByLattice(items)
  const replies = await Promise.all(
    groups.map(({ bookLatticeId: latticeCode }) => getData<Known>(path, { latticeCode }, true)),
  )
  if (replies.some(isLost)) return undefined
  return groups.map((group, index) => {
    if (!success(replies[index])) return group
    const lock = replies[index]?.data
    return withLock(group, lock && isEnabled(lock) ? (lock.id ?? group.smartLockId) : '')
  })
}

export const hasDoors = (groups: LatticeGroup[]) => groups.some(({ smartLockId }) => smartLockId)
