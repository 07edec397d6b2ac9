import type { Sparse } from '@/foundation/records/sparse'
import { getData, postJson, success, type Fields, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'
import type { BookSmartLock } from '@/loans/shared/lock/bookSmartLock'

export type SmartLock = Pick<BookSmartLock, 'id'> & Sparse<Omit<BookSmartLock, 'id'>>

/** What is saved of a lock. */
export type LockForm = Omit<SmartLock, 'id' | 'status'>

export const typeList = [
  { value: '1', text: '柜锁' },
  { value: '2', text: '门锁' },
]

export const openRoleList = [
  { value: '1', text: '任何人' },
  { value: '2', text: '仅组织成员' },
  { value: '3', text: '仅会员' },
]

export const textIn = (choices: { value: string; text: string }[], code: Code) =>
  choices.find(({ value }) => value === String(code))?.text

export const isCabinetLock = ({ type }: LockForm) => Number(type) === 1
export const isDoorLock = ({ type }: LockForm) => Number(type) === 2

export const codesIn = (bookLattices?: string | null) => (bookLattices ?? '').split(',').filter(Boolean)

export function latticeChanges(before: string | null | undefined, codes: string[]) {
  const old = codesIn(before)
  return {
    addBookLattices: codes.filter((code) => !old.includes(code)).join(','),
    deleteBookLattices: old.filter((code) => !codes.includes(code)).join(','),
  }
}

const colors = [
  '#FFA92D',
  '#FCD200',
  '#FF740A',
  '#00C907',
  '#EF3E0C',
  '#048C14',
  '#A91414',
  '#045E1A',
  '#E832C7',
  '#0091FF',
  '#981CC0',
  '#1C50C0',
  '#4E14A9',
  '#030694',
]

/** Gives each lock the next colour when it is first met; after the last one they start again. */
export function lockColors() {
  const given = new Map<string, string>()
  return (smartLockId: string) => {
    const first = !given.has(smartLockId)
    if (first) given.set(smartLockId, colors[given.size % colors.length]!)
    return { color: given.get(smartLockId)!, first }
  }
}

/** The full rows of a shelf, from the bottom up; lattices that fill no row are left out. */
export const fullRows = <T>(lattices: T[], columns: number) =>
  Array.from({ length: Math.floor(lattices.length / columns) }, (_, row) =>
    lattices.slice(row * columns, (row + 1) * columns),
  )

export const queryLocks = (fields: Fields) =>
  getData<Rows<SmartLock>>('/client/applet/bookSmartLock/query', fields)

/** Undefined after a failure. */
export const queryCabinetLocks = async (warehouseCode: string) =>
  rowsOf(await queryLocks({ warehouseCode, type: 1, pageFlag: false }))

/** Updates the lock that `update` names, or else adds one. False after a failure, which has been toasted. */
export async function sendLock(form: LockForm, update?: { id: string } & ReturnType<typeof latticeChanges>) {
  const { bookLattices, serialNumber, lockMacAddress, lockMacPassword, lockMacSecret } = form
  const path = update ? '/client/applet/bookSmartLock/update' : '/client/applet/bookSmartLock/add'
  const reply = await postJson(path, {
    ...update,
    bookLattices,
    serialNumber,
    lockMacAddress,
    lockMacPassword,
    lockMacSecret,
    type: form.type,
    warehouseCode: form.warehouseCode,
    openPermisType: isDoorLock(form) ? form.openPermisType : '',
    remark: form.remark,
  })
  return success(reply)
}
