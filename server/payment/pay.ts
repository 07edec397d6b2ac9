import { paidBy } from '@/foundation/pay/payMethods'
import { less, sum } from '../framework/amounts'
import { refuse, type Call } from '../framework/routes'
import { financeOf } from '../records/users'
import {
  addDeposit,
  balanceOf,
  refundToBalance,
  takeBeans,
  takeFromBalance,
  type About,
} from '../wallet/ledger'
import { openTrade } from './wechatPay'

interface Bill {
  /** See `paidBy`. */
  payMethod: string | number
  /** Yuan. */
  amount: number
  /** What the payer is shown, "借阅图书". */
  subject: string
  /** What the ledger says of it: `{ kind: 'newBook', orderId }`. */
  about: About
  /** The part of the bill that is paid in as a deposit, and by which method. */
  deposit?: { amount: number; payMethod: number }
  /** What is taken from the balance besides a payment by WeChat. */
  fromBalance?: number
  beans?: number
  /** Whether the order is still unpaid; asked again when WeChat confirms, since another payment may have come first. */
  isOpen: () => boolean
  /** Makes the order paid; runs once, now or when WeChat has confirmed. */
  onPaid: () => void
}

/**
 * Every pay call ends here. It answers the prepay record of a new trade, or nothing when the bill was settled at
 * once. Money that WeChat brings for a bill that can't be settled any more goes to the balance.
 *
 *   post('/client/orderNew/payOrder', (call) => {
 *     const order = ownOrder(call.db.orderNews, call)
 *     return pay(call, {
 *       payMethod: call.fields.payMethod, amount: order.totalPay, subject: '购买新书',
 *       about: { kind: 'newBook', orderId: order.id },
 *       isOpen: () => isNewIn(order, 'unpaid'), onPaid: () => (order.status = newStatus.paid),
 *     })
 *   })
 */
export function pay({ db, user: { userId } }: Call, bill: Bill) {
  const { payMethod, subject, about, deposit, fromBalance = 0, beans = 0, isOpen, onPaid } = bill
  if (!(bill.amount >= 0)) throw new Error(`no amount to pay: ${bill.amount}`)
  const amount = sum([bill.amount])
  const byWechat = amount > 0 && Number(payMethod) !== paidBy.balance
  if (byWechat && Number(payMethod) !== paidBy.wechat) refuse('请选择支付方式')
  const byBalance = byWechat ? fromBalance : sum([amount, fromBalance])

  function obstacle() {
    if (!isOpen()) return '当前订单无需支付'
    if (financeOf(db, userId).shareBean < beans) return '享豆不足'
    if (byBalance && balanceOf(db, userId) < byBalance) return '余额不足，请充值或选择其他支付方式'
  }

  function settle() {
    const depositByBalance = deposit?.payMethod === paidBy.balance ? deposit.amount : 0
    takeFromBalance(db, userId, less(byBalance, depositByBalance), about)
    if (deposit) addDeposit(db, userId, deposit.amount, deposit.payMethod, about.orderId)
    takeBeans(db, userId, beans, `${subject}抵扣`)
    onPaid()
  }

  const reason = obstacle()
  if (reason) refuse(reason)
  if (!byWechat) return void settle()
  return openTrade(db, {
    userId,
    subject,
    amount,
    onPaid: () => (obstacle() ? refundToBalance(db, userId, amount, about) : settle()),
  })
}

/** `pay` for the paths that answer a settled bill with `needPay` "N". */
export const payOrder = (call: Call, bill: Bill) => pay(call, bill) ?? { needPay: 'N' }
