import { isEnabled } from '@/loans/shared/lock/bookSmartLock'
import type { BookLattice, BookShelf } from '../../common/bookShelf'
import { fullRows, lockColors, type SmartLock } from './smartLocks'

export interface GridCell {
  latticeCode: string
  smartLockId: string
  /** Its lock is one of the pavilion's, and enabled. */
  canOpenLock: boolean
  /** It carries its lock's icon and battery text. */
  showIcon: boolean
  color?: string
}

/** A smart cabinet's type, 2, is also its usual number of columns. */
export const columnsOf = ({ shelfLattices, createShelfType }: BookShelf) =>
  Number(shelfLattices) || Number(createShelfType) || 1

/** The lattices as one sees them in front of the cabinet. Colours are handed out from the bottom right. */
export function cabinetGrid(lattices: BookLattice[], columns: number, locks: SmartLock[]): GridCell[] {
  const enabled = new Set(locks.filter(({ status }) => isEnabled({ status })).map(({ id }) => String(id)))
  const colorOf = lockColors()
  return fullRows(lattices, columns)
    .flatMap((row) => row.reverse())
    .map((lattice) => {
      const smartLockId = String(lattice.smartLockId ?? '')
      const lock = enabled.has(smartLockId) ? colorOf(smartLockId) : undefined
      const { latticeCode } = lattice
      return { latticeCode, smartLockId, canOpenLock: !!lock, showIcon: !!lock?.first, color: lock?.color }
    })
    .reverse()
}
