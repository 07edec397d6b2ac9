import { displayCode } from '@/foundation/format/latticeCode'
import type { BookSmartLock } from '@/loans/shared/lock/bookSmartLock'
import type { CabinetHardware } from '@/phone/desk/cabinet/cabinets'
import { storageAfterLogin } from '../foundation/login'
import type { Db } from '../framework/records'
import { bare, get, post, refuse, type Answer } from '../framework/routes'
import { settleTrade } from '../payment/wechatPay'
import { isEntrance } from '../records/locks'
import { pavilionOf } from '../records/pavilions'

/** Messages to the desk as they happen: `{ kind: 'sms', mobile, text }`. */
get('/desk/events', ({ server }): Answer => server.streams.add.bind(server.streams))

/** The trade of a prepay record, by either of its numbers. */
const tradeOf = (db: Db, { tradeNo, prepayid }: Record<string, string>) =>
  db.trades.find((trade) => (tradeNo ? trade.tradeNo === tradeNo : trade.prepay_id === prepayid)) ??
  refuse('交易不存在')

/** What the panel shows that asks whether to pay. */
get('/desk/payment', ({ db, fields }) => {
  const { tradeNo, subject, amount, payStatus } = tradeOf(db, fields)
  return { tradeNo, subject, amount, payStatus }
})

/** Plays the payment service: says whether the trade was paid. */
post('/desk/payment', ({ db, fields }) => settleTrade(tradeOf(db, fields), fields.paid === 'true').payStatus)

/** The locks around a desk in place of real ones: on shelves, on pavilions' doors, and loose on the desk itself. */
get('/desk/cabinets', ({ db }): CabinetHardware[] => {
  const cabinet = (name: string, warehouseCode: string, fits: (lock: BookSmartLock) => boolean) => ({
    name,
    warehouse: pavilionOf(db, warehouseCode)?.warehouse ?? '备用',
    doors: db.smartLocks.filter(fits).flatMap((lock) => {
      const device = db.lockDevices.find((known) => known.lockMacAddress === lock.lockMacAddress)
      if (!device) return []
      return {
        name: device.name,
        battery: device.battery,
        address: lock.lockMacAddress,
        password: lock.lockMacPassword,
        key: lock.lockMacSecret,
        lattices: lock.bookLattices ? lock.bookLattices.split(',').map(displayCode) : [lock.serialNumber],
        near: !lock.warehouseCode,
      }
    }),
  })
  return [
    ...db.shelves.map(({ shelfCode, warehouseCode }) =>
      cabinet(`书架 ${displayCode(shelfCode)}`, warehouseCode, (lock) =>
        lock.bookLattices.startsWith(`${shelfCode}-`),
      ),
    ),
    ...db.smartLocks
      .filter(isEntrance)
      .map((door) => cabinet('大门', door.warehouseCode, (lock) => lock === door)),
    cabinet('未安装的锁', '', (lock) => !lock.bookLattices && !isEntrance(lock)),
  ].filter(({ doors }) => doors.length)
})

get('/desk/login', ({ server, fields }) => bare(storageAfterLogin(server, fields.as || 'reader')))
