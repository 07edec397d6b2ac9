import { displayCode } from '@/foundation/latticeCode'
import { getData } from '@/foundation/request'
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
export function groupByLattice(items: LoanOrderItem[]): LatticeGroup[] {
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

/** Looks up the lock of every lattice; nothing when one of the answers is missing. */
export async function findLocks(groups: LatticeGroup[]): Promise<LatticeGroup[] | undefined> {
  const replies = await Promise.all(
    groups.map(({ bookLatticeId: latticeCode }) =>
      getData<Pick<BookSmartLock, 'id' | 'status'> | null>(
        '/client/bookSmartLock/querySmartLockByLatticeCode',
        { latticeCode },
      ),
    ),
  )
  if (replies.some((reply) => !reply)) return undefined
  return groups.map((group, index) => {
    const lock = replies[index]!.data
    return withLock(group, isEnabled(lock) ? lock!.id : '')
  })
}

export const hasDoors = (groups: LatticeGroup[]) => groups.some(({ smartLockId }) => smartLockId)
