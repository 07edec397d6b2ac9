// The life of a loan order: made, paid or lapsed, renewed, and settled when something was left to pay. How the books
// come into the reader's hands stands in `takeBooks.ts`, what all of it costs in `loanFees.ts`.
import { fixed, numadd, numsub } from '@/foundation/money'
import { beansFor } from '@/payment/feeCalculateDetail'
import { orderNumber } from './framework/ids'
import type { Db } from './framework/records'
import { get, paged, post, refuse, type Call } from './framework/routes'
import { timeOf, timeText } from './framework/time'
import {
  copyFor,
  loanFee,
  orderFee,
  ownLoans,
  renewFee,
  takeBeans,
  type LoanWish,
  type WantedBook,
} from './loanFees'
import { startPayment } from './payment'
import { copyOf, type BookItem } from './records/copies'
import { loanItem, loanRow, newLoan, type OrderLoan } from './records/loans'
import { pavilionOf } from './records/pavilions'
import { titleOf } from './records/titles'
import { financeOf, type User } from './records/users'
import { usableCards } from './records/vouchers'

const minute = 60_000
const day = 24 * 60 * minute

interface AddLoan extends LoanWish {
  mobile: string
  /** 3 for a copy that was scanned at its shelf */
  warehouseItemType?: string | number
  /** What the reader was told that it would cost. */
  oldTotalPay: number | string
}

post<AddLoan>('/client/orderLoan/add', ({ db, user, body }) => {
  const { orderLoanItems: groups, mobile, oldTotalPay, warehouseItemType } = body
  const fee = loanFee(db, user, body)
  if (!/^1[3-9]\d{9}$/.test(mobile)) refuse('请填写11位正确的手机号')
  if (fixed(oldTotalPay) !== fixed(fee.totalPay)) refuse('费用有变动，请确认后重新提交')
  const copies = groups.map(({ wareHouseCode, bookItems }) => reserve(db, wareHouseCode, bookItems))

  const orderGroupId = groups.length > 1 ? orderNumber() : ''
  const { couponDeduction, cardTotalMoney } = fee
  const coupon = couponDeduction ? db.coupons.find(({ couponId }) => couponId === body.couponId) : undefined
  if (coupon) coupon.status = 2
  const cardUses = spendCards(db, user, body.cardIds, cardTotalMoney)
  const orders = fee.loanOrderFees.map((part, index) => {
    const { warehouseCode, realRent, vipType, vipLevelType, freeDeposiType, itemFees } = part
    const scanned = Number(warehouseItemType) === 3
    const order = newLoan({
      id: orderNumber(),
      userId: user.userId,
      orderGroupId,
      warehouseCode,
      amount: copies[index]!.length,
      time: Number(body.time),
      addressPhone: mobile,
      warehouseItemType: scanned ? 3 : 1,
      orderVerifyType: scanned && pavilionOf(db, warehouseCode)?.orderFetchType === 2 ? 2 : 1,
      vipType: vipType as OrderLoan['vipType'],
      vipLevelType,
      freeLoanFeeType: vipType === 3 ? 2 : 1,
      loanActualFee: realRent,
      calculatorLoanActualFee: Number(numsub(realRent, couponDeduction, cardTotalMoney)),
      couponReadTotalMoney: couponDeduction,
      cardTotalMoney,
      couponId: coupon?.couponId ?? '',
      cardUses,
      freeDepositType: freeDeposiType,
      depositFee: Number(numadd(0, 0, ...Object.values(itemFees).map(({ deposit }) => deposit))),
    })
    for (const copy of copies[index]!) {
      copy.status = 2
      const loadFee = itemFees[copy.categoryId]!.realRent
      db.loanOrderItems.push({ ...loanItem(db, order.id, copy), loadFee })
    }
    return order
  })
  db.orderLoans.push(...orders)
  emptyBasket(db, user, copies.flat())
  lapseLater(db, orders)
  return { orderId: orderGroupId || orders[0]!.id }
})

/** The copies that an order takes off the shelf; whoever comes second is told which book is gone. */
function reserve(db: Db, warehouseCode: string, wanted: WantedBook[]) {
  const taken: BookItem[] = []
  for (const book of wanted) {
    const copy = copyFor(db, book, warehouseCode, taken)
    const categoryId =
      copyOf(db, book.bookItemId || book.id || '')?.categoryId ?? (book.categoryId || book.id!)
    taken.push(copy ?? refuse(`《${titleOf(db, categoryId)!.categoryName}》已被借走，请重新选择`))
  }
  return taken
}

/** What is ordered need not wait in the basket any longer. */
function emptyBasket(db: Db, { userId }: User, copies: BookItem[]) {
  db.basketRows = db.basketRows.filter(
    (row) =>
      row.userId !== userId ||
      row.type !== '1' ||
      !copies.some(
        ({ categoryId, warehouseId }) => row.categoryId === categoryId && row.warehouseCode === warehouseId,
      ),
  )
}

/** Takes an amount from the chosen cards, the first one until it is empty. */
function spendCards(db: Db, { userId }: User, cardIds = '', amount: number) {
  let left = amount
  return usableCards(db, userId)
    .filter(({ id }) => cardIds.split(',').includes(id))
    .flatMap((card) => {
      const use = { id: card.id, amount: Math.min(card.remaining, left) }
      if (!use.amount) return []
      left = Number(numsub(left, use.amount))
      addToCard(db, { ...use, amount: -use.amount })
      return use
    })
}

function addToCard(db: Db, { id, amount }: OrderLoan['cardUses'][number]) {
  const card = db.cards.find((known) => known.id === id)!
  card.remaining = Number(numadd(card.remaining, amount))
  card.status = card.remaining === card.parValue ? 3 : card.remaining ? 4 : 5
}

/** Copies are not held for long for somebody who doesn't pay. */
function lapseLater(db: Db, orders: OrderLoan[]) {
  const lapse = () => {
    for (const order of orders) if (order.status === 1) cancelLoan(db, order, '超时未支付，订单自动取消')
  }
  setTimeout(lapse, Number(db.parameters.blSettlementLockDuration) * minute).unref()
}

interface Bill {
  user: User
  payMethod: 1 | 2
  amount: number
  /** What is taken from the balance besides a payment by WeChat. */
  fromBalance?: number
  beans?: number
  /** The state in which this can be paid: another payment may have come first. */
  isOpen: () => boolean
  done: () => void
}

/** Collects what a loan costs. Money that WeChat brings for something settled meanwhile goes to the balance. */
export function collect(db: Db, { user, payMethod, amount, fromBalance = 0, beans = 0, isOpen, done }: Bill) {
  const finance = financeOf(db, user.userId)
  const canBeDone = () =>
    isOpen() &&
    finance.shareBean >= beans &&
    Number(numsub(numadd(finance.remaining, finance.donation), fromBalance)) >= 0
  if (!isOpen()) refuse('当前订单无需支付')
  if (!canBeDone()) refuse('余额不足，请充值或选择其他支付方式')
  return startPayment(db, user, {
    payMethod,
    amount,
    subject: '借阅图书',
    onPaid() {
      if (!canBeDone()) {
        finance.remaining = Number(numadd(finance.remaining, amount))
        return
      }
      if (fromBalance) startPayment(db, user, { payMethod: 2, amount: fromBalance, onPaid: () => {} })
      takeBeans(db, user, { shareBeanCount: beans })
      done()
    },
  })
}

post('/client/orderLoan/payOrder', ({ db, user, fields }) => {
  const { orderId, orderGroupId, payMethod, depositPayMethod, shareBeanFlag } = fields
  const all = ownLoans(db, user, orderGroupId || orderId)
  const orders = all.filter(({ status }) => status === 1)
  if (!orders.length) refuse(all[0]!.status === 11 ? '订单已取消' : '订单已支付')
  const fee = orderFee(db, user, orders, shareBeanFlag)

  const parts = [
    { method: Number(payMethod), amount: Number(numsub(fee.totalPay, fee.depositPay)) },
    { method: Number(depositPayMethod), amount: fee.depositPay },
  ].filter(({ amount }) => amount > 0)
  if (parts.some(({ method }) => method !== 1 && method !== 2)) refuse('请选择支付方式')
  const by = (wanted: number) =>
    Number(numadd(0, 0, ...parts.filter(({ method }) => method === wanted).map(({ amount }) => amount)))
  const [byWechat, byBalance] = [by(1), by(2)]

  return collect(db, {
    user,
    payMethod: byWechat ? 1 : 2,
    amount: byWechat || byBalance,
    fromBalance: byWechat ? byBalance : 0,
    beans: fee.shareBeanCount,
    isOpen: () => orders.every(({ status }) => status === 1),
    done() {
      const finance = financeOf(db, user.userId)
      finance.deposit = Number(numadd(finance.deposit, fee.depositPay))
      for (const order of orders) {
        if (!order.freeDepositType)
          finance.depositFrozen = Number(numadd(finance.depositFrozen, order.depositFee))
        Object.assign(order, {
          payMethod: byWechat ? 1 : 2,
          payTime: timeText(),
          shareBeanFee: fee.shareBeanCount ? beansFor(order.calculatorLoanActualFee) : 0,
          ...afterPayment(db, order),
        })
      }
    },
  })
})

/** Readers take books from their lattices at once; what is handed out at a counter, the keeper gathers first. */
function afterPayment(db: Db, { warehouseCode, warehouseItemType }: OrderLoan): Partial<OrderLoan> {
  const gathered = pavilionOf(db, warehouseCode)?.borrowPositionType === 2 && warehouseItemType !== 3
  return gathered ? { status: 2, transDistributionType: 1 } : { status: 20, transDistributionType: 2 }
}

/** What the reader has paid for the loan itself, without the deposit. */
const paidFor = (order: OrderLoan) =>
  Number(
    numsub(
      numadd(order.loanActualFee, order.transFee),
      order.couponReadTotalMoney,
      order.couponTransportTotalMoney,
      order.cardTotalMoney,
      order.shareBeanFee / 100,
    ),
  )

/** Puts the copies back and gives back what the reader has put in. */
function cancelLoan(db: Db, order: OrderLoan, reason: string) {
  if (![1, 12, 16, 20, 27].includes(order.status)) refuse('当前订单不可取消')
  const finance = financeOf(db, order.userId)
  if (order.payTime) {
    // WeChat pays back by itself.
    if (order.payMethod === 2) finance.remaining = Number(numadd(finance.remaining, paidFor(order)))
    finance.shareBean += order.shareBeanFee
    releaseDeposit(db, order)
  }
  const coupon = db.coupons.find(({ couponId }) => order.couponId && couponId === order.couponId)
  if (coupon) coupon.status = 1
  for (const use of order.cardUses) addToCard(db, use)
  releaseCopies(db, order)
  Object.assign(order, { status: 11, remark: reason })
}

function releaseCopies(db: Db, { id }: OrderLoan) {
  for (const { loanOrderId, bookItemId } of db.loanOrderItems) {
    const copy = loanOrderId === id && copyOf(db, bookItemId)
    if (copy && copy.status === 2) copy.status = 1
  }
}

/** The deposit stays in the account, free for the next loan or to be paid out. */
function releaseDeposit(db: Db, order: OrderLoan) {
  const finance = financeOf(db, order.userId)
  if (!order.freeDepositType)
    finance.depositFrozen = Math.max(0, Number(numsub(finance.depositFrozen, order.depositFee)))
}

/** The end of a loan: the books stand on the shelf again. */
export function finishLoan(db: Db, order: OrderLoan) {
  releaseCopies(db, order)
  releaseDeposit(db, order)
  order.status = 13
}

const ownLoan = ({ db, user, fields }: Call) => ownLoans(db, user, fields.orderId)[0]!

post('/client/orderLoan/cancel', (call) => cancelLoan(call.db, ownLoan(call), call.fields.reason))

/** The reader goes on with those books of an order that were found. */
post('/client/orderLoan/cancelSomeBook', (call) => {
  const { db } = call
  const order = ownLoan(call)
  if (order.status !== 27) refuse('当前订单不可继续借阅')
  const missing = db.loanOrderItems.filter(
    ({ loanOrderId, matchStatus }) => loanOrderId === order.id && matchStatus !== 1,
  )
  const refund = Number(numadd(0, 0, ...missing.map(({ loadFee }) => loadFee)))
  const finance = financeOf(db, order.userId)
  if (order.payMethod === 2) finance.remaining = Number(numadd(finance.remaining, refund))
  for (const item of missing) {
    item.status = 6
    copyOf(db, item.bookItemId)!.status = 3
  }
  Object.assign(order, {
    status: 20,
    transDistributionType: 2,
    amount: order.amount - missing.length,
    cancelItemFee: refund,
  })
})

/** Renewals, and the overdue days that are paid before a book is bought. */
for (const [path, payMethod] of [
  ['renewByRemainingPay', 2],
  ['renew', 1],
] as const)
  post(`/client/orderLoan/${path}`, (call) => {
    const { db, user, fields } = call
    const order = ownLoan(call)
    const days = Number(fields.time)
    const { shareBeanFlag, checkMaxDay } = fields
    const fee = renewFee(db, user, order, { days, shareBeanFlag, checkMaxDay })
    const { deadline } = order
    return collect(db, {
      user,
      payMethod,
      amount: fee.totalPay,
      beans: fee.shareBeanCount,
      isOpen: () => order.status === 4 && order.deadline === deadline,
      done: () =>
        Object.assign(order, {
          deadline: timeText(timeOf(deadline) + days * day),
          renewalsTime: order.renewalsTime + days,
          renewalsFee: Number(numadd(order.renewalsFee, fee.realRent)),
        }),
    })
  })

/** What the check of returned books has left to pay, by the state in which an order then is. */
const debts: {
  byBalance: string
  byWechat: string
  states: number[]
  owed: (order: OrderLoan) => number
  settled: (db: Db, order: OrderLoan) => void
}[] = [
  {
    byBalance: 'penaltyRemainingPay',
    byWechat: 'penaltyPay',
    states: [10],
    owed: ({ compensateFee }) => compensateFee,
    settled: finishLoan,
  },
  {
    byBalance: 'returnOverdueRemainingPay',
    byWechat: 'returnOrderOverduePay',
    states: [17, 18],
    owed: ({ returnOverdueFee }) => returnOverdueFee,
    settled: (_db, order) => (order.status = 7),
  },
]

for (const { byBalance, byWechat, states, owed, settled } of debts)
  for (const [path, payMethod] of [
    [byBalance, 2],
    [byWechat, 1],
  ] as const)
    post(`/client/orderLoan/${path}`, (call) => {
      const { db, user } = call
      const order = ownLoan(call)
      return collect(db, {
        user,
        payMethod,
        amount: owed(order),
        isOpen: () => states.includes(order.status),
        done: () => settled(db, order),
      })
    })

/** The lists of the reader's loans, by what the request calls them. */
const lists: Record<string, (status: number) => boolean> = {
  0: (status) => status !== 11 && status !== 13,
  1: (status) => status === 13,
  /** On loan, or on the way to the reader. */
  3: (status) => [2, 3, 4, 14, 19, 20, 21, 22, 23, 24].includes(status),
  11: (status) => status === 11,
  overdue: (status) => [10, 17, 18].includes(status),
}

/** Newest first; with `orderId` or `orderGroupId` only those orders. */
get('/client/orderLoan/query', ({ db, user, fields }) => {
  const { orderId, orderGroupId, finished } = fields
  const found = db.orderLoans.filter(
    (order) =>
      order.userId === user.userId &&
      (!orderId || order.id === orderId) &&
      (!orderGroupId || order.orderGroupId === orderGroupId) &&
      (lists[finished]?.(order.status) ?? true),
  )
  return paged(
    found
      .toSorted((one, other) => other.orderTime.localeCompare(one.orderTime))
      .map((order) => loanRow(db, order)),
    fields,
  )
})

get('/client/orderLoan/detail', (call) => loanRow(call.db, ownLoan(call)))
