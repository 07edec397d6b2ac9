// Locks as keepers assign them: a lock is free until it gets a pavilion, and each of its lattices names it.
import { isDisabled, isEnabled, lockStatus, type BookSmartLock } from '@/loans/shared/lock/bookSmartLock'
import { newId } from '../framework/ids'
import type { Db } from '../framework/records'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { keeperOf, needKeeper } from './keepers'

/** A lock of one of the caller's pavilions, or a free one. */
function keptLock({ db, user }: Call, fits: (lock: BookSmartLock) => boolean) {
  // For a free lock this is the only check: it has no pavilion yet, so any keeper can reach it.
  needKeeper(user)
  const lock = db.smartLocks.find(fits) ?? refuse('智能锁不存在')
  if (lock.warehouseCode) keeperOf(db, user, lock.warehouseCode)
  return lock
}

const namedLock = (call: Call) => keptLock(call, ({ id }) => id === call.fields.id)

/**
 * Clears only the lattices' side of the link. The lock's own `bookLattices` is left to the caller,
 * and both callers set it right afterwards.
 */
function freeLattices(db: Db, lock: BookSmartLock) {
  for (const lattice of db.lattices) if (lattice.smartLockId === lock.id) lattice.smartLockId = ''
}

function assign({ db, user }: Call, lock: BookSmartLock, warehouseCode: string, bookLattices: string) {
  keeperOf(db, user, warehouseCode)
  // Splitting an empty text gives one empty code, which would be looked up and refused, so no
  // lattices is a case of its own. All codes are checked before the first write, and one bad code
  // leaves everything as it was.
  const lattices = (bookLattices ? bookLattices.split(',') : []).map((code) => {
    const lattice = db.lattices.find(({ latticeCode }) => latticeCode === code)
    // A code that isn't found gives undefined, which differs from the pavilion's code, so unknown
    // lattices are refused here too.
    if (lattice?.warehouseCode !== warehouseCode) refuse('格子不属于该书阁')
    // A lattice that already names this lock is accepted, so an update can keep some of its
    // lattices.
    return lattice.smartLockId && lattice.smartLockId !== lock.id ? refuse('格子已关联其他智能锁') : lattice
  })
  // Freeing has to come before setting. When a lock goes from A and B to B and C, A and B are
  // emptied, then B and C are set, and A ends up free.
  freeLattices(db, lock)
  for (const lattice of lattices) lattice.smartLockId = lock.id
  // Must stand before the assignment below, which fills in the pavilion. A free lock becomes
  // enabled on being assigned, while a disabled one that is updated stays disabled.
  if (!lock.warehouseCode) lock.status = lockStatus.enabled
  Object.assign(lock, { warehouseCode, bookLattices })
}

get('/client/applet/bookSmartLock/query', ({ db, user, fields }) => {
  needKeeper(user)
  const onlyFree = fields.queryType === '1'
  // An empty pavilion code is how a free lock is stored, so the same comparison below finds the
  // free ones. They belong to no pavilion, hence no `keeperOf` for them.
  const owner = onlyFree ? '' : keeperOf(db, user, fields.warehouseCode).warehouseCode
  const locks = db.smartLocks.filter(
    ({ warehouseCode, type, status }) =>
      warehouseCode === owner &&
      (!fields.type || String(type) === fields.type) &&
      (!fields.status || String(status) === fields.status),
  )
  return paged(locks, fields)
})

get('/client/applet/bookSmartLock/detail', namedLock)

post('/client/applet/bookSmartLock/add', (call) => {
  const { serialNumber, lockMacAddress, lockMacPassword, lockMacSecret, type, openPermisType, remark } =
    call.fields
  needKeeper(call.user)
  if (!serialNumber) refuse('请选择智能锁')
  if (call.db.smartLocks.some((lock) => lock.serialNumber === serialNumber)) refuse('锁号已存在')
  const lock: BookSmartLock = {
    id: newId('LK'),
    serialNumber,
    lockMacAddress,
    lockMacPassword,
    lockMacSecret,
    type,
    openPermisType,
    remark,
    warehouseCode: '',
    bookLattices: '',
    status: lockStatus.enabled,
  }
  // The lock enters the records only after `assign` has accepted pavilion and lattices, so a
  // refusal leaves no half-made lock behind.
  assign(call, lock, call.fields.warehouseCode, call.fields.bookLattices)
  call.db.smartLocks.push(lock)
})

post('/client/applet/bookSmartLock/update', (call) => {
  const { warehouseCode, bookLattices, openPermisType, remark } = call.fields
  const lock = namedLock(call)
  // Two pavilions may be checked: `namedLock` asks about the lock's present one, `assign` about
  // the new one.
  assign(call, lock, warehouseCode, bookLattices)
  Object.assign(lock, { openPermisType, remark })
})

post<Pick<BookSmartLock, 'warehouseCode' | 'lockMacAddress' | 'bookLattices'>[]>(
  '/client/applet/bookSmartLock/updateByMac',
  (call) => {
    if (!Array.isArray(call.body)) refuse('参数格式不正确')
    for (const { warehouseCode, lockMacAddress, bookLattices } of call.body) {
      const lock = keptLock(call, (known) => known.lockMacAddress === lockMacAddress)
      // `assign` by itself would also move a lock that is already bound, so the test is made here.
      // A lock named twice in the list is refused at its second row, as the first gave it a
      // pavilion.
      if (lock.warehouseCode) refuse('该设备已被绑定')
      assign(call, lock, warehouseCode, bookLattices)
    }
  },
)

function lockIn(call: Call, isRight: (lock: BookSmartLock) => boolean) {
  const lock = namedLock(call)
  // The pavilion test is needed beside the status: a released lock is free but still disabled, and
  // would otherwise pass as one to enable.
  return lock.warehouseCode && isRight(lock) ? lock : refuse('当前状态不可操作')
}

post(
  '/client/applet/bookSmartLock/enable',
  (call) => void (lockIn(call, isDisabled).status = lockStatus.enabled),
)
post(
  '/client/applet/bookSmartLock/disable',
  (call) => void (lockIn(call, isEnabled).status = lockStatus.disabled),
)

post('/client/applet/bookSmartLock/cleanWareHouseCode', (call) => {
  // A lock in use has to be disabled before it can be released.
  const lock = lockIn(call, isDisabled)
  freeLattices(call.db, lock)
  // The status stays disabled; `assign` enables the lock when it next gets a pavilion.
  Object.assign(lock, { warehouseCode: '', bookLattices: '' })
})
