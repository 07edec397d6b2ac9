import { daysFromNow, timeText } from '../framework/time'
import { answerSelfTake, type Kind } from '../orders/selfTake'
import type { OrderLoan } from '../records/loans'
import { titleOf } from '../records/titles'
import { announce } from '../shell/basePopMessage'
import { addBeans } from '../wallet/ledger'

const loans: Kind<OrderLoan> = {
  orderType: 1,
  orders: (db) => db.orderLoans,
  items: (db) => db.loanOrderItems,
  waits: 20,
  taken: ({ time }) => ({
    status: 4,
    startTime: timeText(),
    finishTime: timeText(),
    deadline: daysFromNow(time),
  }),
  // A bean for each yuan that the book costs new.
  thank(db, { shareUserId: userId, categoryId }) {
    const { categoryName: bookTitle, fixedPrice } = titleOf(db, categoryId)!
    const reward = Math.round(fixedPrice)
    addBeans(db, userId, reward, `《${bookTitle}》被借阅`)
    announce(db, { userId }, 7, { orderType: '6', bookTitle, reward })
  },
}

answerSelfTake('/client/orderLoan', loans)
