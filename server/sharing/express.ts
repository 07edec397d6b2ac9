/** The courier's trace of a parcel, for orders of every kind. */
import { wholeAddress } from '@/foundation/place/addressRules'
import type { Db } from '../framework/records'
import { get, refuse } from '../framework/routes'
import { daysFromNow } from '../framework/time'
import { pavilionOf } from '../records/pavilions'

interface Parcel {
  id: string
  /** Who may follow it. */
  users: string[]
  expressOrderId?: string
  address: string
}

const atPavilion = (db: Db, code: string) => wholeAddress(pavilionOf(db, code))
const sent = (order: Omit<Parcel, 'users'> & { userId: string }) => ({ ...order, users: [order.userId] })

/** By the request's `orderType`. */
const parcels: Record<string, (db: Db) => Parcel[]> = {
  '': (db) => [
    ...db.bookShares.map((share) => ({
      ...share,
      users: [share.ownerId],
      address: atPavilion(db, share.warehouseId),
    })),
    ...[...db.handleOrders, ...db.orderSeconds, ...db.orderNews].map(sent),
  ],
  2: (db) => db.orderLoans.map(sent),
  3: (db) => [
    ...db.orderLoans.map(({ id, userId, returnExpressOrderId, warehouseCode }) =>
      sent({ id, userId, expressOrderId: returnExpressOrderId, address: atPavilion(db, warehouseCode) }),
    ),
    ...[...db.orderSeconds, ...db.orderNews].map(sent),
  ],
  10: (db) =>
    db.orderProducts.map(({ id, userId, trackingNo, address = '' }) =>
      sent({ id, userId, expressOrderId: trackingNo, address }),
    ),
  11: (db) =>
    db.studyOrders.map((order) => ({
      ...order,
      users: [order.buyerUserId, order.sellerUserId],
      address: order.receiverAddress,
    })),
  12: (db) =>
    db.studyAfterSales.map(({ id, buyerUserId, sellerUserId, expressOrderId, returnAddressSnapshot }) => ({
      id,
      users: [buyerUserId, sellerUserId],
      expressOrderId: expressOrderId ?? undefined,
      address: returnAddressSnapshot ?? '',
    })),
}

const steps = [
  [0.1, '派送中', '您的快件正在派送中，请保持电话畅通'],
  [0.4, '运输中', '您的快件已到达【济南历下营业部】'],
  [0.8, '运输中', '您的快件已从【济南分拣中心】发出'],
  [1.1, '已揽收', '快递员已取件'],
] as const

get('/client/express/queryJDExpressOrder', ({ db, user, fields }) => {
  const parcel = parcels[fields.orderType]?.(db).find(
    ({ id, users }) => id === fields.id && users.includes(user.userId),
  )
  if (!parcel?.expressOrderId) refuse('暂无物流信息')
  const data = steps.map(([age, opeTitle, opeRemark]) => ({
    opeTitle,
    opeRemark,
    opeTime: daysFromNow(-age),
  }))
  return {
    expressCompany: '京东快递',
    expressOrderId: parcel.expressOrderId,
    receiptAddress: parcel.address,
    expressData: { jingdong_ldop_receive_trace_get_responce: { querytrace_result: { data } } },
  }
})
