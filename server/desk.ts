// What the stand-ins of a phone's abilities at a desk need.
import { get, post, refuse, type Answer } from './framework/routes'
import type { Db } from './framework/records'
import { settleTrade } from './payment'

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
