import { paidBy } from '@/foundation/pay/payMethods'
import { afterSaleOpen, inAfterSale, studyStatus } from '@/orders/shared/studyOrder'
import { deliveryTypes } from '@/shell/cards/studyListing'
import {
  closeTypes,
  compensationStatus,
  differenceStatus,
  isReturnBy,
  isSaleIn,
  payers,
  prepayStatus,
  refundStatus,
  refundTypes,
  returnCodeStatus,
  returnMethods,
  saleStatus,
  sellerResults,
} from '@/study/orders/afterSaleRules'
import { orderNumber } from '../framework/ids'
import { records } from '../framework/records'
import { daysFromNow } from '../framework/time'
import { isOpen, newAfterSale, returnAddressOf, type AfterSale } from '../study/afterSales'
import { newOrder, receiverOf, type StudyOrder } from '../study/studyOrders'
import { waybill } from './purchases'

type Case = Partial<AfterSale>

const applied = (): Case => ({
  receivedGoods: true,
  refundReasonCode: '商品存在未说明的破损或瑕疵',
  reasonDescription: '封底有一处折痕，内页有水渍，描述里没有提到。',
  sellerHandleDeadline: daysFromNow(1.5),
})

/** One of each state, and of each way back. */
function cases(): Case[] {
  const agreed = { sellerResult: sellerResults.approved, sellerProcessTime: daysFromNow(-3.5) }
  const returning = {
    ...agreed,
    refundType: refundTypes.withReturn,
    afterSaleStatus: saleStatus.returning,
    buyerReturnDeadline: daysFromNow(3.5),
  }
  const buyers = {
    returnFreightPayer: payers.buyer,
    refundReasonCode: '不想要了／买错了／重复购买',
    reasonDescription: '',
  }
  const courier = {
    returnMethod: returnMethods.pickup,
    returnFreightPayer: payers.seller,
    estimatedReturnFreight: 8,
  }
  const booked = {
    ...returning,
    ...courier,
    ...waybill('260100482716'),
    returnFreightPayStatus: prepayStatus.paid,
    returnPickupStartTime: daysFromNow(0.25),
    returnPickupEndTime: daysFromNow(0.25 + 1 / 12),
    pickupContact: '林间',
    pickupMobile: '13800000001',
    pickupAddress: '山东省济南市历下区文化东路88号',
  }
  const sent = { returnSentTime: daysFromNow(-2) }
  const heavier = {
    ...sent,
    actualReturnFreight: 12,
    freightDifference: 4,
    differencePayStatus: differenceStatus.due,
  }
  const receiving = { sellerReceiveDeadline: daysFromNow(6) }
  const ownExpress = {
    ...returning,
    ...sent,
    returnMethod: returnMethods.ownExpress,
    returnFreightPayer: payers.seller,
    expressCompany: '顺丰速运',
    expressOrderId: 'SF1428573690125',
    actualReturnFreight: 12,
  }
  const ended = { finishTime: daysFromNow(-1) }
  return [
    {
      afterSaleStatus: saleStatus.rejected,
      sellerRejectReason: '发货前拍过照片，书是完好的。',
      ...ended,
    },
    {
      afterSaleStatus: saleStatus.closed,
      closeType: closeTypes.withdrawn,
      closeReason: '买家主动撤销',
      ...ended,
    },
    {
      ...agreed,
      ...courier,
      refundType: refundTypes.withReturn,
      returnFreightPayStatus: prepayStatus.due,
    },
    { ...returning, ...courier, ...buyers },
    {
      ...returning,
      returnMethod: returnMethods.dropoff,
      returnPickupCode: '3916',
      returnPickupCodeStatus: returnCodeStatus.valid,
    },
    { ...booked, afterSaleStatus: saleStatus.pickup },
    { ...booked, ...heavier, afterSaleStatus: saleStatus.transit },
    {
      ...ownExpress,
      ...receiving,
      afterSaleStatus: saleStatus.transit,
      platformReturnFreightPayer: payers.seller,
      platformDecisionTime: daysFromNow(-3),
      platformRemark: '商品瑕疵属实，退货运费由卖家承担。',
    },
    {
      ...booked,
      ...heavier,
      ...buyers,
      ...receiving,
      afterSaleStatus: saleStatus.received,
      returnDeliveredTime: ended.finishTime,
    },
    { ...agreed, afterSaleStatus: saleStatus.processing, refundStatus: refundStatus.underway },
    { ...agreed, afterSaleStatus: saleStatus.processing, refundStatus: refundStatus.failed },
    {
      ...ownExpress,
      ...ended,
      afterSaleStatus: saleStatus.success,
      refundStatus: refundStatus.refunded,
      refundTime: ended.finishTime,
      returnCompensationStatus: compensationStatus.owed,
      returnFreightConfirmedTime: ended.finishTime,
      returnFreightConfirmedAmount: 12,
    },
  ]
}

/**
 * Orders that await their seller, and refunded ones, get their application; for the other cases 林间 has older orders
 * on both sides.
 */
records('studyAfterSales', (db, random) => {
  const caseOn = (order: StudyOrder, given: Case) =>
    newAfterSale(order, {
      id: `SH${orderNumber(random)}`,
      ...applied(),
      goodsRefundAmount: order.items[0]!.totalAmount,
      evidenceImageIds: order.items[0]!.productImages,
      returnAddressSnapshot: given.sellerResult ? returnAddressOf(db, order) : undefined,
      ...given,
    })

  const awaiting = db.studyOrders.filter(inAfterSale)
  const pending = awaiting.map((order) =>
    caseOn(order, {
      refundType: refundTypes.withReturn,
      returnMethod: returnMethods.pickup,
      createTime: daysFromNow(-0.5),
    }),
  )

  const refunded = db.studyOrders
    .filter(({ closeReasonCode }) => closeReasonCode === 'FULL_REFUND')
    .map((order) => {
      const [createTime, finishTime] = [order.payTime, order.orderFinishTime]
      return caseOn(order, {
        createTime,
        sellerResult: sellerResults.approved,
        sellerProcessTime: finishTime,
        sellerHandleDeadline: undefined,
        afterSaleStatus: saleStatus.success,
        refundStatus: refundStatus.refunded,
        refundTime: finishTime,
        finishTime,
        actualRefundAmount: order.productAmount,
      })
    })

  const others = [false, true].flatMap((isSeller) => {
    const buyerUserId = isSeller ? 'U1007' : 'U1001'
    const { receiverAddress, ...receiver } = receiverOf(db, buyerUserId)
    const listings = db.studyListings.filter(
      ({ sellerUserId, id }) =>
        (sellerUserId === 'U1001') === isSeller &&
        !db.studyOrders.some(({ items }) => !isSeller && items.some(({ listingId }) => listingId === id)),
    )
    return cases().map((given, place) => {
      const [bought, received] = [daysFromNow(-45 - place), daysFromNow(-42 - place)]
      const history: Partial<StudyOrder> = {
        status: studyStatus.received,
        ...(isReturnBy(given, 'dropoff')
          ? { collectType: deliveryTypes.pickup }
          : { freightAmount: 6, receiverAddress }),
        ...receiver,
        payMethod: paidBy.balance,
        orderTime: bought,
        payTime: bought,
        orderFinishTime: received,
        afterSaleDeadline: daysFromNow(3),
        afterSaleStatus: isOpen(given) ? afterSaleOpen : undefined,
        ...(isSaleIn(given, 'success') && { status: studyStatus.closed, closeReasonCode: 'FULL_REFUND' }),
      }
      const wanted = [{ listing: listings[place % listings.length]!, quantity: 1 }]
      const order = newOrder(db, wanted, { buyerUserId, ...history }, random)
      const sale = caseOn(order, { ...given, createTime: daysFromNow(-4) })
      if (given.differencePayStatus)
        Object.assign(order, { returnFreightDue: sale.freightDifference, returnFreightAfterSaleId: sale.id })
      db.studyOrders.push(order)
      return sale
    })
  })
  return [...refunded, ...others, ...pending]
})
