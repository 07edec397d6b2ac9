import { mul } from '@/foundation/money'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { isRunning, storeLoanStatus } from '@/loans/inStore/storeLoanStatus'
import { isMemberLoan, vipTypes } from '@/payment/feeCalculateDetail'
import { sum } from '../framework/amounts'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, ownOrder, paged, post, refuse } from '../framework/routes'
import { daysFromNow, timeOf, timeText } from '../framework/time'
import { payOrder } from '../payment/pay'
import { copyOf } from '../records/copies'
import { pavilionOf } from '../records/pavilions'
import { titleOf } from '../records/titles'

declare module '../framework/records' {
  interface Db {
    orderStoreLoans: OrderStoreLoan[]
  }
}

/** One copy that is read in its pavilion. */
interface OrderStoreLoan {
  id: string
  userId: string
  bookItemId: string
  /** See `storeLoanStatus`. */
  status: number
  /** See `vipTypes`. */
  vipType: 1 | 2
  startTime: string
  /** The end of the free time. */
  finishTime: string
}

/** 林间 is reading one book and has put another back; 阿远 has forgotten the time. */
const seeds = [
  { userId: 'U1001', status: storeLoanStatus.running, age: 0.01 },
  { userId: 'U1001', status: storeLoanStatus.finished, age: 6 },
  { userId: 'U1012', status: storeLoanStatus.running, age: 0.14 },
]

records('orderStoreLoans', (db, random) =>
  seeds.map(({ age, ...given }, index) => ({
    id: orderNumber(random),
    ...given,
    bookItemId: db.copies.filter(({ warehouseId }) => warehouseId === '003')[index]!.id,
    vipType: vipTypes.ordinary,
    startTime: daysFromNow(-age),
    finishTime: daysFromNow(-age + 2 / 24),
  })),
)

get('/client/orderStoreLoan/query', ({ db, user, fields }) =>
  paged(
    db.orderStoreLoans
      .filter(({ userId }) => userId === user.userId)
      .sort((one, other) => other.startTime.localeCompare(one.startTime))
      .map(({ id, bookItemId, status, startTime, finishTime }) => {
        const { latticeId, categoryId } = copyOf(db, bookItemId)!
        const { categoryName } = titleOf(db, categoryId)!
        return {
          loanOrderId: id,
          bookItemId,
          bookLatticeId: latticeId,
          categoryName,
          status,
          startTime,
          finishTime,
        }
      }),
    fields,
  ),
)

const placeOf = (db: Db, { bookItemId }: OrderStoreLoan) =>
  pavilionOf(db, copyOf(db, bookItemId)!.warehouseId)!

/** Every begun day after the free time costs the title's rent; members and members-only pavilions pay nothing. */
function overdueFee(db: Db, loan: OrderStoreLoan) {
  if (isMemberLoan(loan) || isMembersOnly(placeOf(db, loan))) return 0
  const days = Math.max(0, Math.ceil((Date.now() - timeOf(loan.finishTime)) / 86_400_000))
  return sum([mul(titleOf(db, copyOf(db, loan.bookItemId)!.categoryId)!.rent, days)])
}

const running = (loan: OrderStoreLoan) => (isRunning(loan) ? loan : refuse('图书已归还'))

get('/client/orderStoreLoan/detail', (call) => {
  const loan = ownOrder(call.db.orderStoreLoans, call)
  const { startTime, finishTime, vipType } = loan
  return { startTime, finishTime, vipType, warehouseType: placeOf(call.db, loan).warehouseType }
})

get('/client/orderStoreLoan/returnFeeCalculate', (call) => ({
  overdueFee: overdueFee(call.db, running(ownOrder(call.db.orderStoreLoans, call))),
  deadline: timeText(),
}))

post('/client/orderStoreLoan/returnPayOrder', (call) => {
  const { db, fields } = call
  const loan = running(ownOrder(db.orderStoreLoans, call))
  const amount = overdueFee(db, loan)
  if (amount && !Number(fields.payMethod)) refuse('已超过免费时间，请支付借阅费用')
  return payOrder(call, {
    subject: '店内借阅',
    about: { kind: 'storeLoan', orderId: loan.id },
    payMethod: fields.payMethod,
    amount,
    isOpen: () => isRunning(loan),
    onPaid: () => (loan.status = storeLoanStatus.finished),
  })
})
