/** The courier's trace of a parcel, for orders of every kind. */
import { wholeAddress } from '@/foundation/place/addressRules'
import type { Db } from '../framework/records'
import { get, refuse } from '../framework/routes'
import { timeOf, timeText } from '../framework/time'
import { pavilionOf } from '../records/pavilions'

interface Parcel {
  id: string
  /** Who may follow it. */
  users: string[]
  expressOrderId?: string
  address: string
  sendTime?: string
}

const atPavilion = (db: Db, code: string) => wholeAddress(pavilionOf(db, code))

type Order = Omit<Parcel, 'users'> & { userId: string; payTime?: string; orderTime: string }
/** Without a time of its own, the parcel left when the order was paid or made. */
const sent = (order: Order) => ({
  ...order,
  users: [order.userId],
  sendTime: order.sendTime || order.payTime || order.orderTime,
})

/** By the request's `orderType`. */
const parcels: Record<string, (db: Db) => Parcel[]> = {
  '': (db) => [
    ...db.bookShares.map((share) => ({
      ...share,
      users: [share.ownerId],
      address: atPavilion(db, share.warehouseId),
      sendTime: share.createTime,
    })),
    ...[...db.handleOrders, ...db.orderSeconds, ...db.orderNews].map(sent),
  ],
  2: (db) => db.orderLoans.map(sent),
  3: (db) => [
    ...db.orderLoans.map((loan) =>
      sent({
        ...loan,
        expressOrderId: loan.returnExpressOrderId,
        address: atPavilion(db, loan.warehouseCode),
        sendTime: loan.returnStart,
      }),
    ),
    ...[...db.orderSeconds, ...db.orderNews].map(sent),
  ],
  10: (db) =>
    db.orderProducts.map(({ trackingNo, address = '', shipTime, ...order }) =>
      sent({ ...order, expressOrderId: trackingNo, address, sendTime: shipTime }),
    ),
  11: (db) =>
    db.studyOrders.map((order) => ({
      ...order,
      users: [order.buyerUserId, order.sellerUserId],
      address: order.receiverAddress,
      sendTime: order.sendTime || order.payTime,
    })),
  12: (db) =>
    db.studyAfterSales.map((sale) => ({
      id: sale.id,
      users: [sale.buyerUserId, sale.sellerUserId],
      expressOrderId: sale.expressOrderId ?? undefined,
      address: sale.returnAddressSnapshot ?? '',
      sendTime: String(sale.returnSentTime || sale.createTime),
    })),
}

/** By the hours since the parcel left. */
const steps = [
  [22, '派送中', '您的快件正在派送中，请保持电话畅通'],
  [16, '运输中', '您的快件已到达【济南历下营业部】'],
  [7, '运输中', '您的快件已从【济南分拣中心】发出'],
  [0, '已揽收', '快递员已取件'],
] as const

get('/client/express/queryJDExpressOrder', ({ db, user, fields }) => {
  const parcel = parcels[fields.orderType]?.(db).find(
    ({ id, users }) => id === fields.id && users.includes(user.userId),
  )
  if (!parcel?.expressOrderId) refuse('暂无物流信息')
  const left = timeOf(parcel.sendTime ?? '')
  const data = steps
    .map(([hours, opeTitle, opeRemark]) => ({ opeTitle, opeRemark, at: left + hours * 3_600_000 }))
    .filter(({ at }) => at <= Date.now())
    .map(({ at, ...step }) => ({ ...step, opeTime: timeText(at) }))
  return {
    expressCompany: '京东快递',
    expressOrderId: parcel.expressOrderId,
    receiptAddress: parcel.address,
    expressData: { jingdong_ldop_receive_trace_get_responce: { querytrace_result: { data } } },
  }
})
