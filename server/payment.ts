import { randomBytes } from 'node:crypto'
import { orderNumber } from './framework/ids'
import { records, type Db } from './framework/records'
import { get, refuse } from './framework/routes'
import { timeText } from './framework/time'
import { financeOf, type User } from './records/users'

declare module './framework/records' {
  interface Db {
    trades: Trade[]
  }
}

/** One payment through WeChat. */
export interface Trade {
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

interface Payment {
  /** 1 WeChat, 2 balance */
  payMethod: string | number
  /** Yuan. */
  amount: number
  /** What the payer is shown, "借阅图书". */
  subject?: string
  /** Makes the order paid; runs once, now or when WeChat has confirmed. */
  onPaid: () => void
}

/**
 * Every pay call ends here: its answer is settled (`needPay` "N") or the prepay record of a new trade.
 *
 *   post('/client/orderNew/payOrder', ({ db, user, fields }) => {
 *     const order = ownOrder(db, user, fields.orderId)
 *     return startPayment(db, user, { payMethod: fields.payMethod, amount: order.totalPay, onPaid: () => (order.status = 7) })
 *   })
 */
export function startPayment(db: Db, user: User, { payMethod, amount, subject = 'Pagora', onPaid }: Payment) {
  const fen = Math.round(amount * 100)
  if (!(fen >= 0)) throw new Error(`no amount to pay: ${amount}`)
  if (fen === 0 || Number(payMethod) === 2) {
    takeFromBalance(db, user, fen)
    onPaid()
    return { needPay: 'N' }
  }
  if (Number(payMethod) !== 1) refuse('请选择支付方式')

  const tradeNo = orderNumber()
  const trade: Trade = {
    tradeNo,
    prepay_id: `wx${tradeNo}`,
    userId: user.userId,
    subject,
    amount: fen / 100,
    payStatus: 'INITIAL',
    time: timeText(),
    onPaid,
  }
  db.trades.push(trade)
  return {
    needPay: 'Y',
    tradeNo,
    prepay_id: trade.prepay_id,
    nonceStr: randomBytes(16).toString('hex'),
    timeStamp: String(Math.floor(Date.now() / 1000)),
    sign: randomBytes(16).toString('hex').toUpperCase(),
  }
}

function takeFromBalance(db: Db, user: User, fen: number) {
  const finance = financeOf(db, user.userId)
  const remaining = Math.round(finance.remaining * 100)
  const donation = Math.round(finance.donation * 100)
  if (remaining + donation < fen) refuse('余额不足，请充值或选择其他支付方式')
  const fromRemaining = Math.min(remaining, fen)
  finance.remaining = (remaining - fromRemaining) / 100
  finance.donation = (donation - (fen - fromRemaining)) / 100
}

/** What the payment service reports, once. */
export function settleTrade(trade: Trade, paid: boolean) {
  if (trade.payStatus === 'INITIAL') {
    trade.payStatus = paid ? 'SUCCESS' : 'FAIL'
    if (paid) trade.onPaid()
  }
  return trade
}

get('/client/wechatPay/queryPayResult', ({ db, user, fields }) => {
  const trade = db.trades.find(({ tradeNo, userId }) => tradeNo === fields.tradeNo && userId === user.userId)
  return { payStatus: trade?.payStatus ?? refuse('交易不存在') }
})

get('/client/userFinance/query', ({ db, user }) => financeOf(db, user.userId))
