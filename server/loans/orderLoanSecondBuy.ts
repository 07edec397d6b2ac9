import { fixed } from '@/foundation/money'
import { gradePrice } from '@/foundation/records/fineness'
import type { FinenessDiscount } from '@/foundation/store'
import type { Db } from '../framework/records'
import { get, refuse } from '../framework/routes'
import { copyOf } from '../records/copies'
import type { LoanOrderItem } from '../records/loans'
import { titleOf } from '../records/titles'
import { ownLoans } from './orderLoan'

/** The copies of a loan that its reader may keep, with what they cost. */
get('/client/orderLoan/queryOrderLoanSecondBuy', ({ db, user, fields }) => {
  const order = ownLoans(db, user, fields.orderId)[0]!
  if (order.status !== 4) refuse('当前订单不可买下图书')
  return db.loanOrderItems
    .filter(({ loanOrderId, bookItemId }) => loanOrderId === order.id && isForSale(db, bookItemId))
    .map((item) => ({
      orderItemId: item.id,
      bookItemId: item.bookItemId,
      categoryName: item.categoryName,
      author: item.author,
      smallImgId: item.smallImgId,
      itemFee: priceOf(db, item),
    }))
})

const isForSale = (db: Db, bookItemId: string) => copyOf(db, bookItemId)?.secondHandBookType === 1

function priceOf(db: Db, { bookItemId, categoryId }: LoanOrderItem) {
  const discounts = JSON.parse(db.parameters.shbBookCategoryFinenessDisCount!) as FinenessDiscount[]
  const { secondPrice } = titleOf(db, categoryId)!
  return Number(fixed(gradePrice(secondPrice, copyOf(db, bookItemId)!.secondHandFineness, discounts)))
}
