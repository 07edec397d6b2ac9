import { orderNumber } from '../framework/ids'
import { records } from '../framework/records'
import { get, refuse, type Call } from '../framework/routes'
import { daysFromNow } from '../framework/time'

declare module '../framework/records' {
  interface Db {
    orderProducts: OrderProduct[]
  }
}

/** An order of the points mall. */
export interface OrderProduct {
  id: string
  userId: string
  /** 0 unpaid, 1 to be sent or collected, 2 on its way, 3 done, 4 cancelled, 5 could not be sent */
  orderStatus: number
  /** 1 collected at a pavilion, 2 sent, 3 virtual */
  collectType: number
  /** 2 waits for the keeper's scan, 3 scanned */
  orderVerifyType: number
  quantity: number
  productCover: string
  orderTime: string
}

records('orderProducts', (db, random) =>
  [
    { orderStatus: 1, collectType: 1, orderVerifyType: 2, quantity: 2, age: 0.8 },
    { orderStatus: 3, collectType: 2, orderVerifyType: 1, quantity: 1, age: 19 },
  ].map(({ age, ...order }, index) => ({
    ...order,
    id: orderNumber(random),
    userId: 'U1001',
    productCover: db.products[index]!.productImages,
    orderTime: daysFromNow(-age),
  })),
)

/** For the buyer, and for the keeper who hands the goods over. */
const readable = ({ db, user, fields }: Call) =>
  db.orderProducts.find(
    ({ id, userId }) => id === fields.orderId && (userId === user.userId || user.keeps.length),
  ) ?? refuse('订单不存在')

get('/client/orderProduct/detail', readable)

get('/client/orderProduct/items', (call) => {
  const { productCover, quantity } = readable(call)
  const { productName, cashPrice } = call.db.products.find((one) => one.productImages === productCover)!
  return [{ productImage: productCover, productName, cashPrice, quantity }]
})
