import { isEnabled } from '@/loans/shared/lock/bookSmartLock'
import { get, refuse } from '../framework/routes'
import { isKeeperOf } from '../management/keepers'
import { isEntrance, lockOfLattice } from '../records/locks'

/** Whether a lattice has a door; how to open it is told by the lock's own record. */
get('/client/bookSmartLock/querySmartLockByLatticeCode', ({ db, fields: { latticeCode } }) => {
  const lock = lockOfLattice(db, latticeCode)
  if (!lock) return
  const { lockMacPassword: _password, lockMacSecret: _secret, ...known } = lock
  return known
})

/** Who may open a pavilion's own door; nothing where it has no lock. */
get('/client/bookSmartLock/queryWarehouseLockByType', ({ db, user, fields }) => {
  const lock = db.smartLocks.find(
    (known) => user && known.warehouseCode === fields.warehouseCode && isEntrance(known),
  )
  return lock && { openPermisType: lock.openPermisType }
})

get('/client/bookSmartLock/detail', ({ db, user, fields }) => {
  const lock = db.smartLocks.find(({ id }) => user && id === fields.id) ?? refuse('智能锁不存在')
  return isEnabled(lock) ? lock : refuse('智能锁已停用')
})

/** A cabinet's battery runs low; its keeper gets a message. */
get('/client/bookSmartLock/smartLockBatteryLowSmsNotify', ({ db, server, fields: { latticeCode } }) => {
  const lattice = db.lattices.find((known) => known.latticeCode === latticeCode)
  const keeper = db.users.find((user) => lattice && isKeeperOf(user, lattice.warehouseCode))
  if (!keeper) return
  server.streams.tell({
    kind: 'sms',
    mobile: keeper.mobile,
    text: `【Pagora】书柜 ${latticeCode} 的智能锁电量低，请及时更换电池。`,
  })
})
