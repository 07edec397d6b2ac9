import { displayCode } from '@/foundation/format/latticeCode'
import type { CabinetHardware } from '@/phone/desk/cabinet/cabinets'
import { storageAfterLogin } from '../foundation/login'
import type { Db } from '../framework/records'
import { bare, get, post, refuse, type Answer } from '../framework/routes'
import { settleTrade } from '../payment/wechatPay'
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

get('/desk/login', ({ server, fields }) => bare(storageAfterLogin(server, fields.as || 'reader')))
