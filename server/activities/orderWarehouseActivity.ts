import { isRegistrationIn } from '@/activities/shared/registrationStatus'
import { fixed, mul } from '@/foundation/money'
import { less } from '../framework/amounts'
import { newId, orderNumber } from '../framework/ids'
import { records } from '../framework/records'
import { get, ownOrder, paged, post, type Call } from '../framework/routes'
import { daysFromNow, timeText } from '../framework/time'
import { payOrder } from '../payment/pay'
import type { ActivityWarehouse } from '../records/activities'
import type { ActivityRegistration } from '../records/activityRegistrations'
import { pavilionOf } from '../records/pavilions'
import { addToBalance } from '../wallet/ledger'
import { onRegistrationDropped, publishedActivity } from './activities'
import { askedRegistration, feeOf, obstacleTo } from './places'

declare module '../framework/records' {
  interface Db {
    /** Newest first. */
    orderWarehouseActivities: OrderWarehouseActivity[]
  }
}

const orderStatus = { toPay: 1, paid: 2, refunding: 3, refunded: 4 } as const

interface OrderWarehouseActivity {
  id: string
  userId: string
  orderNo: string
  activityName: string
  status: (typeof orderStatus)[keyof typeof orderStatus]
  payTime: string
  orderActualFee: number
  /** Joins the activity's registrations when the order is paid. */
  registration?: ActivityRegistration
}

records('orderWarehouseActivities', (_db, random) =>
  (
    [
      ['古籍线装书体验', orderStatus.toPay, 68],
      ['阅读灯下的钢琴夜', orderStatus.refunding, 49],
      ['秋天的拓印课', orderStatus.paid, 36.5],
      ['跟着《老残游记》走济南', orderStatus.refunded, 29],
    ] as const
  ).map(([activityName, status, orderActualFee], index) => ({
    activityName,
    status,
    orderActualFee,
    id: newId('HO', random),
    userId: 'U1001',
    orderNo: orderNumber(random),
    payTime: status === orderStatus.toPay ? '' : daysFromNow(-9 * index),
  })),
)

/** The fee goes back to WeChat, which takes a moment. */
export function refund({ db, server }: Call, { id }: ActivityRegistration) {
  const order = db.orderWarehouseActivities.find(
    (one) => one.registration?.id === id && one.status === orderStatus.paid,
  )
  if (!order) return
  order.status = orderStatus.refunding
  server.timers.after(10, () => (order.status = orderStatus.refunded))
}
onRegistrationDropped(refund)

/** Once no fee can be refunded any more, the fees go to the organiser, less the platform's commission. */
export function payOrganiser({ db }: Call, activity: ActivityWarehouse) {
  const ownerId = pavilionOf(db, activity.warehouseCode)?.ownerId ?? activity.userId
  for (const { id, status, orderActualFee, registration } of db.orderWarehouseActivities) {
    if (status !== orderStatus.paid || registration?.activityId !== activity.id) continue
    const commission = fixed(mul(orderActualFee, db.parameters.actRegistrationFeeCommissionRate))
    addToBalance(db, ownerId, less(orderActualFee, commission), { kind: 'activity', orderId: id })
  }
}

function settle({ db }: Call, order: OrderWarehouseActivity) {
  Object.assign(order, { status: orderStatus.paid, payTime: timeText() })
  db.activityRegistrations.push(order.registration!)
}

post('/client/orderWarehouseActivity/addFeeCalculate', ({ db, fields }) => ({
  buyActualFee: feeOf(publishedActivity(db, fields.activityId), fields),
}))

post('/client/orderWarehouseActivity/add', (call) => {
  const { db, user, fields } = call
  const activity = publishedActivity(db, fields.activityId)
  const waits = fields.registrationType === '2'
  const order: OrderWarehouseActivity = {
    id: newId('HO'),
    userId: user.userId,
    orderNo: orderNumber(),
    activityName: activity.activityName,
    status: orderStatus.toPay,
    payTime: '',
    orderActualFee: feeOf(activity, fields),
    registration: askedRegistration(call, waits),
  }
  db.orderWarehouseActivities.unshift(order)
  if (!order.orderActualFee) settle(call, order)
  return { orderId: order.id, needPay: order.orderActualFee ? 'Y' : 'N' }
})

post('/client/orderWarehouseActivity/payOrder', (call) => {
  const order = ownOrder(call.db.orderWarehouseActivities, call)
  const { registration } = order
  return payOrder(call, {
    payMethod: call.fields.payMethod,
    amount: order.orderActualFee,
    subject: '活动报名',
    about: { kind: 'activity', orderId: order.id },
    isOpen: () =>
      order.status === orderStatus.toPay &&
      !!registration &&
      !obstacleTo(call, registration.activityId, isRegistrationIn(registration, 'waiting')),
    onPaid: () => settle(call, order),
  })
})

get('/client/orderWarehouseActivity/query', ({ db, user, fields }) =>
  paged(
    db.orderWarehouseActivities
      .filter(({ userId }) => userId === user.userId)
      .map(({ id, orderNo, activityName, status, payTime, orderActualFee }) => ({
        orderNo,
        activityName,
        status,
        payTime,
        orderActualFee,
        orderId: id,
      })),
    fields,
  ),
)
