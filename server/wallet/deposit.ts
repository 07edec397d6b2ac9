import { depositStatus, depositTypes } from '@/wallet/deposit/depositCodes'
import { less, sum } from '../framework/amounts'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { openTrade } from '../payment/wechatPay'
import { financeOf } from '../records/users'
import { addDeposit, depositWays, freezeDeposit, refundDeposit, unfreezeDeposit } from './ledger'

const recordsOf = ({ db, user }: Call) =>
  db.depositRecords.filter(({ userId }) => userId === user.userId).reverse()

const paymentsOf = (call: Call) =>
  recordsOf(call).filter(
    ({ financeType, status }) => financeType === depositTypes.paid && status !== depositStatus.refunded,
  )

function needFreeDeposit({ db, user }: Call, amount: number) {
  const { deposit, depositFrozen } = financeOf(db, user.userId)
  if (!(amount > 0 && amount <= less(deposit, depositFrozen))) refuse('可退押金不足')
}

get('/client/deposit/queryFinance', ({ db, user }) => {
  const { deposit, depositFrozen } = financeOf(db, user.userId)
  return { deposit, depositFrozen }
})

get('/client/deposit/queryDeposit', (call) => paged(recordsOf(call), call.fields))

get('/client/deposit/returnQueryDeposit', (call) => paged(paymentsOf(call), call.fields))

get(
  '/client/deposit/depositDetail',
  (call) => recordsOf(call).find(({ id }) => id === call.fields.id) ?? refuse('押金记录不存在'),
)

post('/client/deposit/depositPay', ({ db, user: { userId }, fields }) => {
  const amount = sum([Number(fields.amount) || 0])
  if (amount <= 0) refuse('请选择押金金额')
  return openTrade(db, { userId, subject: '交押金', amount, onPaid: () => addDeposit(db, userId, amount) })
})

get('/client/deposit/returnDepositByOrder', (call) => {
  const { db, user, fields, server } = call
  const payments = [...new Set(fields.ids.split(','))].map(
    (wanted) =>
      paymentsOf(call).find(({ id, status }) => id === wanted && status === depositStatus.refundable) ??
      refuse('该押金订单不可退'),
  )
  needFreeDeposit(call, sum(payments.map(({ amount }) => amount)))
  for (const payment of payments) {
    // Held until it is paid out, so that no loan takes it meanwhile.
    freezeDeposit(db, user.userId, payment.amount)
    payment.status = depositStatus.refunding
    server.timers.after(5, () => {
      unfreezeDeposit(db, user.userId, payment.amount)
      refundDeposit(db, user.userId, payment.amount, payment.payType)
      payment.status = depositStatus.refunded
    })
  }
})

post('/client/deposit/returnDeposit', (call) => {
  const amount = sum([Number(call.fields.amount) || 0])
  needFreeDeposit(call, amount)
  refundDeposit(call.db, call.user.userId, amount, depositWays.wechat)
})
