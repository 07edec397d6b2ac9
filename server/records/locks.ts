import { lockStatus, type BookSmartLock } from '@/loans/shared/lock/bookSmartLock'
import type { Random } from '../framework/random'
import { records, type Db } from '../framework/records'

declare module '../framework/records' {
  interface Db {
    smartLocks: BookSmartLock[]
    lockDevices: LockDevice[]
  }
}

/** A lock hangs on a cabinet's door, or on that of its pavilion. */
const lockTypes = { cabinet: '1', entrance: '2' } as const

export const isEntrance = ({ type }: BookSmartLock) => String(type) === lockTypes.entrance

/** What hangs on a cabinet's door; its record is found by the address. */
interface LockDevice {
  lockMacAddress: string
  /** Under which it can be found: the two models speak differently. */
  name: 'OK-XG70' | 'OK-CT10N'
  /** Percent. */
  battery: number
}

const bytes = (random: Random, count: number) => Array.from({ length: count }, () => random.int(0, 255))
const hex = (byte: number) => byte.toString(16).toUpperCase().padStart(2, '0')
const keys = (random: Random) => ({
  lockMacAddress: bytes(random, 6).map(hex).join(':'),
  lockMacPassword: bytes(random, 6).join(','),
  lockMacSecret: bytes(random, 16).join(','),
})

const openTo = { anyone: 1, organisation: 2, members: 3 } as const

/** Pavilions with a lock on their own door, and who may open it. */
const entrances = { '001': openTo.anyone, '006': openTo.members, '008': openTo.organisation }

records('smartLocks', (db, random) => {
  const cabinets = cabinetLocks(db, random)
  const doors = Object.entries(entrances).map(([warehouseCode, openPermisType]) => ({
    id: `LK${warehouseCode}`,
    serialNumber: `SN20249${warehouseCode}`,
    ...keys(random),
    warehouseCode,
    type: lockTypes.entrance,
    openPermisType,
    bookLattices: '',
    remark: '',
    status: lockStatus.enabled,
  }))
  // Not mounted yet: one was taken off a cabinet, the others belong to no pavilion.
  const spare = ['001', '', '', ''].map((warehouseCode, index) => ({
    id: `LKspare${index}`,
    serialNumber: `SN${String(20250001 + index)}`,
    ...keys(random),
    warehouseCode,
    type: lockTypes.cabinet,
    openPermisType: '',
    bookLattices: '',
    remark: '',
    status: lockStatus.disabled,
  }))
  return [...cabinets, ...doors, ...spare]
})

/** One lock for the door over each column of a cabinet. */
const cabinetLocks = (db: Db, random: Random) =>
  [...new Set(db.lattices.flatMap(({ smartLockId }) => smartLockId || []))].map(
    (id, index): BookSmartLock => {
      const lattices = db.lattices.filter(({ smartLockId }) => smartLockId === id)
      return {
        id,
        serialNumber: `SN${String(20240001 + index)}`,
        ...keys(random),
        warehouseCode: lattices[0]!.warehouseCode,
        type: lockTypes.cabinet,
        openPermisType: '',
        bookLattices: lattices.map(({ latticeCode }) => latticeCode).join(','),
        remark: '',
        status: lockStatus.enabled,
      }
    },
  )

records('lockDevices', (db, random) =>
  db.smartLocks.map(({ lockMacAddress }, index) => ({
    lockMacAddress,
    name: index % 2 ? 'OK-CT10N' : 'OK-XG70',
    battery: index === 2 ? 24 : random.int(45, 100),
  })),
)

export const lockOfLattice = (db: Db, latticeCode: string) => {
  const lattice = db.lattices.find((known) => known.latticeCode === latticeCode)
  return db.smartLocks.find(({ id }) => id === lattice?.smartLockId)
}
