// The past of every account, made to add up to the balance, beans and deposit with which it starts.
import { paidBy } from '@/foundation/pay/payMethods'
import { isLoanIn } from '@/loans/shared/loanStatus'
import { depositStatus, depositTypes } from '@/wallet/deposit/depositCodes'
import { movementStatus } from '@/wallet/movement'
import { less, sum } from '../framework/amounts'
import { orderNumber } from '../framework/ids'
import type { Random } from '../framework/random'
import { records, type Db } from '../framework/records'
import { daysFromNow } from '../framework/time'
import {
  balanceOf,
  beanTypes,
  depositWays,
  isOutgoing,
  type About,
  type LedgerRow,
  type Move,
} from '../wallet/ledger'
import { profitLines } from '../wallet/warehouseProfitBill'
import { financeOf } from './users'

declare module '../framework/records' {
  interface Db {
    /** Only writes into other records. Its name sorts late, after the seeds that book something themselves. */
    walletPast: true
  }
}

/**
 * `amount` carries no direction of its own; `signed` takes that from `move`.
 */
type Past = About & { move: Move; amount: number; date: string }

/**
 * Fractions of a day set the order of entries, because the ledger is later sorted by date.
 */
const ago = (days: number, move: Move, amount: number, about: About): Past => ({
  date: daysFromNow(-days),
  move,
  amount,
  ...about,
})

/** What has happened to 林间 and her reading club, besides their orders. */
function storyOf(db: Db, random: Random, ownerId: string): Past[] {
  const order = () => orderNumber(random)
  // One income every 6.7 days going back from 1.3 days ago, each between 0.60 and 4.80 yuan.
  // Fourteen of them reach back 88.4 days.
  const shares = (count: number) =>
    Array.from({ length: count }, (_, index) =>
      ago(1.3 + index * 6.7, 'income', random.int(60, 480) / 100, { kind: 'share', orderId: order() }),
    )
  // The new book was paid for 52.9 days ago and refunded 52.1 days ago under the same order
  // number, so the pair cancels out in the balance.
  if (ownerId === 'U1001')
    return [
      ...shares(14),
      ago(2.2, 'income', 5, { kind: 'tip', orderId: order() }),
      ago(6.1, 'expense', 9.9, { kind: 'couponPackage', orderId: order() }),
      ago(11.4, 'income', 2, { kind: 'note', orderId: order() }),
      ago(18.2, 'withdrawal', 20, { kind: 'withdrawal' }),
      ago(26.5, 'income', 12, { kind: 'compensation', orderId: order() }),
      ago(37.3, 'expense', 6, { kind: 'tip', orderId: order() }),
      ago(52.1, 'refund', 35.8, { kind: 'newBook', orderId: '24030512000135' }),
      ago(52.9, 'expense', 35.8, { kind: 'newBook', orderId: '24030512000135' }),
    ]
  if (ownerId === 'O011')
    return [
      ...shares(6),
      ago(4.2, 'income', 18.6, { kind: 'pavilionProfit', name: '书阁分成收入', orderId: profit(db, random) }),
      ago(9.5, 'expense', 60, { kind: 'pavilionFee' }),
      ago(39.5, 'expense', 60, { kind: 'pavilionFee' }),
    ]
  // Calls `profit` anew, so this owner's entry has bill lines of its own and shares none with the
  // club's.
  if (ownerId === 'U1002')
    return [ago(4.2, 'income', 18.6, { kind: 'pavilionProfit', orderId: profit(db, random) })]
  return []
}

/** The lines of a pavilion's share of 18.60. */
function profit(db: Db, random: Random) {
  // Joins the lines to their ledger entry: it is stored on each line and returned to become that
  // entry's `orderId`.
  const parentFinanceId = orderNumber(random)
  // Must agree with the 18.6 booked by the callers: 3 + 6.4 + 1.2 + 10 - 2 = 18.6. Change one side
  // and the other has to follow.
  const lines = [
    ['shelving', 3],
    ['loan', 6.4],
    ['returned', 1.2],
    ['usedBook', 10],
    ['deduction', 2],
  ] as const
  for (const [kind, amount] of lines) {
    const ids = { id: orderNumber(random), orderId: orderNumber(random), parentFinanceId }
    db.warehouseProfitBills.push({ ...ids, ...profitLines[kind], amount })
  }
  return parentFinanceId
}

function ordersOf(db: Db, ownerId: string): Past[] {
  // An empty date means not paid yet. Such orders, and those that cost nothing, give an empty
  // list, which flatMap drops.
  const paid = (kind: About['kind'], orderId: string, date: string, amount: number): Past[] =>
    date && amount > 0 ? [{ kind, orderId, date, amount, move: 'expense' }] : []
  const own = <Order extends { userId: string }>(orders: Order[]) =>
    orders.filter(({ userId }) => userId === ownerId)
  // A loan counts only if it was paid from the balance and not cancelled, since other loans took
  // nothing out of the account.
  return [
    ...own(db.orderLoans).flatMap((loan) =>
      loan.payMethod === paidBy.balance && !isLoanIn(loan, 'cancelled')
        ? paid('loan', loan.id, loan.payTime, loan.loanActualFee)
        : [],
    ),
    ...own(db.orderVips).flatMap(({ id, orderTime, buyActualFee }) =>
      paid('membership', id, orderTime, buyActualFee),
    ),
  ]
}

const signed = ({ move, amount }: Past) => (isOutgoing(move) ? -amount : amount)
const totalOf = (rows: Past[], wanted: Move) =>
  sum(rows.filter(({ move }) => move === wanted).map(({ amount }) => amount))

/**
 * Works backwards from the present balance: it gathers the known moves, works out what must have
 * come in before them and adds that as the oldest entries. It returns the new rows and leaves
 * storing them to the caller, but changes the finance record directly.
 */
function writeLedger(db: Db, random: Random, ownerId: string) {
  const finance = financeOf(db, ownerId)
  const booked = db.ledger.filter((row) => row.ownerId === ownerId)
  const past = [...storyOf(db, random, ownerId), ...ordersOf(db, ownerId)]
  // The balance less the net of all known moves. With 100 in the account and moves that come to
  // -40, 140 must have come in earlier.
  const missing = sum([balanceOf(db, ownerId), ...[...past, ...booked].map((row) => -signed(row))])
  // An account that has earned more than it holds keeps the difference.
  if (missing < 0) finance.remaining = sum([finance.remaining, -missing])
  const bonus = Math.min(finance.donation, Math.max(0, missing))
  // Recharges come in whole tens, and the rest becomes an early income. With 57.3 missing and a
  // donation of 20, the bonus is 20, the recharge 30 and the income 7.3. The bonus is dated 0.0001
  // day, about nine seconds, after its recharge.
  const recharged = Math.floor(less(missing, bonus) / 10) * 10
  past.push(
    ago(400.2, 'recharge', recharged, { kind: 'recharge' }),
    ago(400.1999, 'bonus', bonus, { kind: 'bonus' }),
    ago(380.5, 'income', less(missing, bonus, recharged), { kind: 'share', orderId: orderNumber(random) }),
  )
  // Has to follow the push above, so that the filled-in income counts as well. Refunds, recharges
  // and bonuses don't, as they are moves of another kind.
  finance.withdrawal = sum([finance.withdrawal, totalOf(past, 'income')])
  finance.alreadyWithdrawal = sum([finance.alreadyWithdrawal, totalOf(past, 'withdrawal')])

  // Runs along with the sorted rows, so that each row shows the balance right after it.
  let remaining = 0
  // Entries of zero, such as a bonus for someone without a donation, are left out. Sorting has to
  // come before the mapping, because the running balance needs the oldest row first.
  return past
    .filter(({ amount }) => amount)
    .sort((one, other) => one.date.localeCompare(other.date))
    .map((row): LedgerRow => {
      remaining = sum([remaining, signed(row)])
      return { ...row, id: orderNumber(random), ownerId, remaining, status: movementStatus.done }
    })
}

function writeBeans(db: Db, random: Random, userId: string) {
  const booked = db.beanMovements.filter((row) => row.userId === userId)
  // The beans that booked movements don't explain: a balance of 860 with 100 already spent means
  // that 960 came in before.
  let left = booked.reduce(
    (rest, row) => rest + (row.type === beanTypes.spent ? row.amount : -row.amount),
    financeOf(db, userId).shareBean,
  )
  // Goes back in time until nothing is left to explain, and adds no row if nothing was. Every
  // fifth step, from step 3 on, is a spending and raises `left`. Step 24 isn't one and takes all
  // that remains, so there are at most 25 rows.
  for (let step = 0; left > 0; step++) {
    const spent = step % 5 === 3
    const amount = spent ? random.int(8, 24) * 10 : step < 24 ? Math.min(left, random.int(20, 89)) : left
    const name = spent
      ? '借阅图书抵扣'
      : step < 24
        ? `《${random.pick(db.titles).categoryName}》被借阅`
        : '共享图书奖励'
    const date = daysFromNow(-0.4 - step * 4.3)
    // Each step is older than the one before, so putting it in front leaves the new rows with the
    // oldest first.
    db.beanMovements.unshift({
      id: orderNumber(random),
      userId,
      name,
      date,
      type: spent ? beanTypes.spent : beanTypes.received,
      amount,
      status: movementStatus.done,
    })
    // The signs are reversed because the loop runs backwards: before a spending there were more
    // beans, before a receipt fewer.
    left += spent ? amount : -amount
  }
}

type DepositPast = [
  days: number,
  type: keyof typeof depositTypes,
  amount: number,
  status?: keyof typeof depositStatus,
]

/** 林间 has had her deposit back; 苏苏 keeps one, of which a part is on its way to her. */
const deposits: Record<string, DepositPast[]> = {
  U1001: [
    [165, 'paid', 100, 'refunded'],
    [60, 'refunded', 100],
  ],
  U1011: [
    [120, 'paid', 100, 'refunded'],
    [96, 'compensation', 12],
    [80, 'refunded', 88],
    [45, 'paid', 50],
    [30, 'paid', 20, 'refunding'],
    [8, 'paid', 100],
  ],
}

/**
 * Entries must stand from oldest to newest, since each record notes the deposit left after it. For
 * U1011 this runs 100, 88, 0, 50, 70, 170.
 */
function writeDeposits(db: Db, random: Random) {
  for (const [userId, past] of Object.entries(deposits)) {
    const finance = financeOf(db, userId)
    // An entry without a status is a deposit that can still be refunded.
    for (const [days, type, amount, status = 'refundable'] of past) {
      finance.deposit = sum([finance.deposit, type === 'paid' ? amount : -amount])
      // The sum stays in `deposit` while it is frozen; U1011 ends with 170, of which 20 are
      // frozen.
      if (status === 'refunding') finance.depositFrozen = sum([finance.depositFrozen, amount])
      db.depositRecords.push({
        id: orderNumber(random),
        userId,
        createTime: daysFromNow(-days),
        amount,
        financeType: depositTypes[type],
        payType: depositWays.wechat,
        status: depositStatus[status],
        depositRemaining: finance.deposit,
        orderId: type === 'compensation' ? orderNumber(random) : '',
      })
    }
  }
}

records('walletPast', (db, random) => {
  // Asked for before the loop, so that the club has an account in `db.finances` and gets its past
  // like the others.
  const club = financeOf(db, 'O011')
  // Sets the balance only where it is still zero; a sum already there stays.
  club.remaining ||= 436.2
  for (const { userId } of db.finances) {
    // Computed before anything is added, because writeLedger counts the rows already in
    // `db.ledger` as booked.
    const past = writeLedger(db, random, userId)
    db.ledger.unshift(...past)
    writeBeans(db, random, userId)
  }
  writeDeposits(db, random)
  // The record's value is a mere marker; the work lies in what was written to the other lists.
  return true
})
