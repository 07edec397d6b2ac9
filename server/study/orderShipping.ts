// How a study's seller sends an order: by the platform's courier, whose freight is paid ahead, or by another.
import { mul } from '@/foundation/money'
import { paidBy } from '@/foundation/pay/payMethods'
import { isStudyOrderIn, studyStatus } from '@/orders/shared/studyOrder'
import {
  buyerBearsFreight,
  deliveryModes,
  freightStatus,
  isFreightPrepaid,
} from '@/study/orders/record/freightCodes'
import { less, sum } from '../framework/amounts'
import { post, refuse, type Call } from '../framework/routes'
import { timeOf, timeText } from '../framework/time'
import { pay } from '../payment/pay'
import { waybill } from '../records/purchases'
import { parcelFee } from '../sharing/transFee'
import { refundToBalance } from '../wallet/ledger'
import { listingOf, studyById } from './studies'
import { aboutOrder, freightPaid, markSent, soldOrder, tell, type StudyOrder } from './studyOrders'

const courierSeconds = 15

function orderToShip(call: Call) {
  const order = soldOrder(call)
  return isStudyOrderIn(order, 'paid') ? order : refuse('当前订单不可发货')
}

/** What a parcel's fee is reckoned by. */
const feeBy = { weight: 3, listPrice: 4 }

/** Weighed goods go by the parcel's weight, the others by their list price. */
function pickupFreight({ db, fields }: Call, order: StudyOrder) {
  if (!(timeOf(fields.pickupStartTime) > Date.now())) refuse('取件时间需晚于当前时间')
  const from = studyById(db, order.bookstoreId)!.provinceCode
  const to = order.addressCodes?.split(',')[0] || from
  const listPrice = sum(
    order.items
      .filter(({ productWeight }) => !productWeight)
      .map(({ listingId, quantity }) => mul(listingOf(db, listingId)?.originalPrice ?? 1, quantity)),
  )
  const weight = Number(fields.weight)
  return sum([
    weight ? parcelFee(from, to, weight, feeBy.weight) : 0,
    listPrice && parcelFee(from, to, listPrice, feeBy.listPrice),
  ])
}

/** On delivery the buyer pays the courier himself. */
const isFreightCollect = (order: StudyOrder) => buyerBearsFreight(order) && !order.freightAmount

/** Named anew each time a pick-up is prepared, whether it has been paid or not. */
const prepaymentOf = (order: StudyOrder) =>
  !isStudyOrderIn(order, 'paid') || isFreightCollect(order)
    ? 0
    : less(order.estimatedFreightAmount ?? 0, order.freightAmount)

const prepaymentDue = (order: StudyOrder) => (isFreightPrepaid(order) ? 0 : prepaymentOf(order))

const differenceDue = (order: StudyOrder) => (order.freightAdjustTime ? 0 : (order.transFeeDifference ?? 0))

post('/client/personalBookstore/order/freight/prepare', (call) => {
  const order = orderToShip(call)
  order.estimatedFreightAmount = pickupFreight(call, order)
  return {
    sellerFreightPayAmount: prepaymentOf(order),
    estimatedFreightAmount: order.estimatedFreightAmount,
  }
})

for (const [path, payMethod] of [
  ['balancePay', paidBy.balance],
  ['wechatPay', paidBy.wechat],
] as const)
  post(`/client/personalBookstore/order/freight/${path}`, (call) => {
    const order = soldOrder(call)
    const isPrepay = call.fields.prepay === 'true'
    const due = isPrepay ? prepaymentDue : differenceDue
    const amount = due(order)
    return pay(call, {
      subject: '运费',
      about: aboutOrder(order),
      payMethod,
      amount,
      isOpen: () => due(order) > 0,
      onPaid: () =>
        Object.assign(
          order,
          isPrepay
            ? {
                freightAdjustStatus: freightStatus.prepaid,
                freightAdvanceAmount: sum([freightPaid(order), amount]),
              }
            : { freightAdjustStatus: freightStatus.settled, freightAdjustTime: timeText() },
        ),
    })
  })

/** The seller gets back what was prepaid beyond `needed`. */
function returnPrepayment({ db }: Call, order: StudyOrder, needed: number) {
  const surplus = less(freightPaid(order), Math.max(needed, order.freightAmount))
  refundToBalance(db, order.sellerUserId, surplus, aboutOrder(order))
  order.freightAdvanceAmount = less(freightPaid(order), surplus)
}

function collectParcel(call: Call, order: StudyOrder, actualTransFee: number) {
  returnPrepayment(call, order, actualTransFee)
  const transFeeDifference = isFreightCollect(order) ? 0 : less(actualTransFee, freightPaid(order))
  const settled = transFeeDifference
    ? { freightAdjustStatus: freightStatus.open }
    : { freightAdjustStatus: freightStatus.settled, freightAdjustTime: timeText() }
  Object.assign(order, { actualTransFee, freightBearAmount: actualTransFee, transFeeDifference, ...settled })
  markSent(call, order)
}

post('/client/personalBookstore/order/deliver', (call) => {
  const { db, fields, server } = call
  const order = orderToShip(call)
  if (Number(fields.mode) === deliveryModes.ownCourier) {
    const { expressCompany, expressOrderId } = fields
    if (!expressCompany || !expressOrderId) refuse('请填写快递公司和快递单号')
    returnPrepayment(call, order, 0)
    // The seller has paid the courier, so the buyer's freight is his.
    const sellerReceivable = sum([order.sellerReceivable, order.freightAmount])
    Object.assign(order, {
      deliveryMode: deliveryModes.ownCourier,
      expressCompany,
      expressOrderId,
      sellerReceivable,
    })
    return markSent(call, order)
  }
  const freight = (order.estimatedFreightAmount = pickupFreight(call, order))
  if (prepaymentDue(order)) refuse('请先支付预估运费')
  Object.assign(order, {
    status: studyStatus.pickupBooked,
    deliveryMode: deliveryModes.platformCourier,
    ...waybill(order.id),
  })
  tell(db, order, 'buyer', '卖家已预约取件', '正在等待快递员揽收。')
  server.timers.after(courierSeconds, () => {
    if (isStudyOrderIn(order, 'pickupBooked')) collectParcel(call, order, freight)
  })
})
