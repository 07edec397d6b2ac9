/*
 * Keeps the payments that go through WeChat, from the prepay record to the reported result.
 * `openTrade` stores a trade as `INITIAL` together with the callback that completes the order;
 * `settleTrade` later moves it to its final state and runs that callback if it was paid. Meanwhile
 * the payer can ask for the state.
 */
import { randomBytes } from 'node:crypto'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, refuse } from '../framework/routes'
import { timeText } from '../framework/time'

declare module '../framework/records' {
  interface Db {
    trades: Trade[]
  }
}

/** One payment through WeChat. */
interface Trade {
  tradeNo: string
  prepay_id: string
  userId: string
  subject: string
  amount: number
  payStatus: 'INITIAL' | 'SUCCESS' | 'FAIL'
  time: string
  onPaid: () => void
}

records('trades', () => [])

/** Answers the prepay record that the app hands to WeChat. */
export function openTrade(db: Db, given: Pick<Trade, 'userId' | 'subject' | 'amount' | 'onPaid'>) {
  const tradeNo = orderNumber()
  const prepay_id = `wx${tradeNo}`
  // Callers give no state or number of their own; the trade can be queried as soon as this
  // returns.
  db.trades.push({ ...given, tradeNo, prepay_id, payStatus: 'INITIAL', time: timeText() })
  return {
    tradeNo,
    prepay_id,
    nonceStr: randomBytes(16).toString('hex'),
    timeStamp: String(Math.floor(Date.now() / 1000)),
    sign: randomBytes(16).toString('hex').toUpperCase(),
  }
}

/** What the payment service reports, once. */
export function settleTrade(trade: Trade, paid: boolean) {
  if (trade.payStatus === 'INITIAL') {
    // The state changes before the callback runs, so a repeated report, even one made from within
    // `onPaid`, can't complete the order twice.
    trade.payStatus = paid ? 'SUCCESS' : 'FAIL'
    if (paid) trade.onPaid()
  }
  return trade
}

get('/client/wechatPay/queryPayResult', ({ db, user, fields }) => {
  // Matching the user as well makes another user's trade look like one that doesn't exist.
  const trade = db.trades.find(({ tradeNo, userId }) => tradeNo === fields.tradeNo && userId === user.userId)
  return { payStatus: trade?.payStatus ?? refuse('交易不存在') }
})
