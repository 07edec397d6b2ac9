import { orderNumber } from '../framework/ids'
import { records } from '../framework/records'
import { ownOrder, post, refuse } from '../framework/routes'
import { payOrder } from '../payment/pay'
import { addToBalance } from '../wallet/ledger'

declare module '../framework/records' {
  interface Db {
    orderRewards: OrderReward[]
  }
}

/** A tip for whoever shared some content. */
interface OrderReward {
  id: string
  userId: string
  rewardContentId: string
  /** 2 a note, 3 a booklist, 4 a review */
  orderType: string
  rewardFee: number
  paid: boolean
}

records('orderRewards', () => [])

post('/client/orderReward/add', ({ db, user, fields }) => {
  const { rewardContentId, orderType } = fields
  const rewardFee = Number(fields.rewardFee)
  if (!rewardContentId) refuse('打赏内容不存在')
  if (!(rewardFee > 0 && rewardFee <= 200)) refuse('请输入打赏金额')
  const id = orderNumber()
  db.orderRewards.push({ id, userId: user.userId, rewardContentId, orderType, rewardFee, paid: false })
  return { orderId: id }
})

post('/client/orderReward/payOrder', (call) => {
  const { db } = call
  const order = ownOrder(db.orderRewards, call)
  const about = { kind: 'tip', orderId: order.id } as const
  return payOrder(call, {
    payMethod: call.fields.payMethod,
    amount: order.rewardFee,
    subject: '打赏分享者',
    about,
    isOpen: () => !order.paid,
    onPaid() {
      order.paid = true
      const posts = [...db.bookNotes, ...db.bookLists, ...db.bookReviews]
      const tipped = posts.find(({ id }) => id === order.rewardContentId)
      if (tipped) addToBalance(db, tipped.userId, order.rewardFee, about)
    },
  })
})
