import { get } from './framework/routes'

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
