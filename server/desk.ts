// What the stand-ins of a phone's abilities at a desk need.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { get, post, refuse } from './framework/routes'
import { settleTrade } from './payment'

/** Messages to the desk as they happen: `{ kind: 'sms', mobile, text }`. */
get('/desk/events', ({ server }) => (_request: IncomingMessage, response: ServerResponse) => {
  server.streams.add(response)
})

/** The payment that a prepay record stands for, for the panel that asks whether to pay it. */
get('/desk/payment', ({ db, fields }) => {
  const trade = db.trades.find((known) =>
    [known.tradeNo, known.prepay_id].includes(fields.tradeNo || fields.prepayid),
  )
  if (!trade) refuse('交易不存在')
  const { tradeNo, subject, amount, payStatus } = trade
  return { tradeNo, subject, amount, payStatus }
})

/** Plays the payment service: says whether the trade was paid. */
post('/desk/payment', ({ db, fields }) => {
  const trade = db.trades.find((known) =>
    [known.tradeNo, known.prepay_id].includes(fields.tradeNo || fields.prepayid),
  )
  if (!trade) refuse('交易不存在')
  return settleTrade(trade, fields.paid === 'true').payStatus
})
