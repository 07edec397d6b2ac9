import { displayCode } from '@/foundation/format/latticeCode'
import type { CabinetHardware } from '@/phone/desk/cabinet/cabinets'
import { get, refuse } from './framework/routes'
import { lockOfLattice } from './records/locks'
import { pavilionOf } from './records/pavilions'

/** Whether a lattice has a door; how to open it is told by the lock's own record. */
get('/client/bookSmartLock/querySmartLockByLatticeCode', ({ db, fields: { latticeCode } }) => {
  const lock = lockOfLattice(db, latticeCode)
  if (!lock) return
  const { lockMacPassword: _password, lockMacSecret: _secret, ...known } = lock
  return known
})

get('/client/bookSmartLock/detail', ({ db, user, fields }) => {
  const lock = db.smartLocks.find(({ id }) => user && id === fields.id) ?? refuse('智能锁不存在')
  return Number(lock.status) === 1 ? lock : refuse('智能锁已停用')
})

/** A cabinet's battery runs low; its keeper gets a message. */
get('/client/bookSmartLock/smartLockBatteryLowSmsNotify', ({ db, server, fields: { latticeCode } }) => {
  const lattice = db.lattices.find((known) => known.latticeCode === latticeCode)
  const keeper = db.users.find(
    ({ keeps }) => lattice && (keeps.includes(lattice.warehouseCode) || keeps.includes('-1')),
  )
  if (!keeper) return
  server.streams.tell({
    kind: 'sms',
    mobile: keeper.mobile,
    text: `【Pagora】书柜 ${latticeCode} 的智能锁电量低，请及时更换电池。`,
  })
})

/** The cabinets that stand around a desk in place of real ones. */
get('/desk/cabinets', ({ db }) =>
  db.shelves
    .filter(({ createShelfType }) => createShelfType === '2')
    .map(({ shelfCode, warehouseCode }): CabinetHardware => {
      const locks = db.smartLocks.filter(({ bookLattices }) => bookLattices.startsWith(`${shelfCode}-`))
      return {
        shelfCode: displayCode(shelfCode),
        warehouse: pavilionOf(db, warehouseCode)!.warehouse,
        doors: locks.flatMap(({ lockMacAddress, lockMacPassword, lockMacSecret, bookLattices }) => {
          const device = db.lockDevices.find((known) => known.lockMacAddress === lockMacAddress)
          return (
            (device && {
              name: device.name,
              battery: device.battery,
              address: lockMacAddress,
              password: lockMacPassword,
              key: lockMacSecret,
              lattices: bookLattices.split(',').map(displayCode),
            }) ??
            []
          )
        }),
      }
    }),
)
