import { orderNumber } from '../framework/ids'
import { records } from '../framework/records'
import { daysFromNow } from '../framework/time'
import { newAfterSale, returnAddressOf, type AfterSale } from '../study/afterSales'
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
  const agreed = { sellerResult: 1, sellerProcessTime: daysFromNow(-3.5) }
  const returning = { ...agreed, refundType: 2, afterSaleStatus: 3, buyerReturnDeadline: daysFromNow(3.5) }
  const buyers = {
    returnFreightPayer: 1,
    refundReasonCode: '不想要了／买错了／重复购买',
    reasonDescription: '',
  }
  const courier = { returnMethod: 1, returnFreightPayer: 2, estimatedReturnFreight: 8 }
  const booked = {
    ...returning,
    ...courier,
    ...waybill('260100482716'),
    returnFreightPayStatus: 2,
    returnPickupStartTime: daysFromNow(0.25),
    returnPickupEndTime: daysFromNow(0.25 + 1 / 12),
    pickupContact: '林间',
    pickupMobile: '13800000001',
    pickupAddress: '山东省济南市历下区文化东路88号',
  }
  const sent = { returnSentTime: daysFromNow(-2) }
  const heavier = { ...sent, actualReturnFreight: 12, freightDifference: 4, differencePayStatus: 1 }
  const receiving = { sellerReceiveDeadline: daysFromNow(6) }
  const ownExpress = {
    ...returning,
    ...sent,
    returnMethod: 2,
    returnFreightPayer: 2,
    expressCompany: '顺丰速运',
    expressOrderId: 'SF1428573690125',
    actualReturnFreight: 12,
  }
  const ended = { finishTime: daysFromNow(-1) }
  return [
    { afterSaleStatus: 2, sellerRejectReason: '发货前拍过照片，书是完好的。', ...ended },
    { afterSaleStatus: 9, closeType: 1, closeReason: '买家主动撤销', ...ended },
    { ...agreed, ...courier, refundType: 2, returnFreightPayStatus: 1 },
    { ...returning, ...courier, ...buyers },
    { ...returning, returnMethod: 3, returnPickupCode: '3916', returnPickupCodeStatus: 1 },
    { ...booked, afterSaleStatus: 4 },
    { ...booked, ...heavier, afterSaleStatus: 5 },
    {
      ...ownExpress,
      ...receiving,
      afterSaleStatus: 5,
      platformReturnFreightPayer: 2,
      platformDecisionTime: daysFromNow(-3),
      platformRemark: '商品瑕疵属实，退货运费由卖家承担。',
    },
    {
      ...booked,
      ...heavier,
      ...buyers,
      ...receiving,
      afterSaleStatus: 6,
      returnDeliveredTime: ended.finishTime,
    },
    { ...agreed, afterSaleStatus: 7, refundStatus: 1 },
    { ...agreed, afterSaleStatus: 7, refundStatus: 3 },
    {
      ...ownExpress,
      ...ended,
      afterSaleStatus: 8,
      refundStatus: 2,
      refundTime: ended.finishTime,
      returnCompensationStatus: 3,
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

  const awaiting = db.studyOrders.filter(({ afterSaleStatus }) => afterSaleStatus === 1)
  const pending = awaiting.map((order) =>
    caseOn(order, { refundType: 2, returnMethod: 1, createTime: daysFromNow(-0.5) }),
  )

  const refunded = db.studyOrders
    .filter(({ closeReasonCode }) => closeReasonCode === 'FULL_REFUND')
    .map((order) => {
      const [createTime, finishTime] = [order.payTime, order.orderFinishTime]
      const ended = { afterSaleStatus: 8, refundStatus: 2, refundTime: finishTime, finishTime }
      const agreed = { sellerResult: 1, sellerProcessTime: finishTime, sellerHandleDeadline: undefined }
      return caseOn(order, { createTime, ...agreed, ...ended, actualRefundAmount: order.productAmount })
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
      const { afterSaleStatus = 1, returnMethod, differencePayStatus } = given
      const [bought, received] = [daysFromNow(-45 - place), daysFromNow(-42 - place)]
      const history: Partial<StudyOrder> = {
        status: 'P5',
        ...(returnMethod === 3 ? { collectType: 2 } : { freightAmount: 6, receiverAddress }),
        ...receiver,
        payMethod: 2,
        orderTime: bought,
        payTime: bought,
        orderFinishTime: received,
        afterSaleDeadline: daysFromNow(3),
        afterSaleStatus: [2, 8, 9].includes(afterSaleStatus) ? undefined : 1,
        ...(afterSaleStatus === 8 && { status: 'P7', closeReasonCode: 'FULL_REFUND' }),
      }
      const wanted = [{ listing: listings[place % listings.length]!, quantity: 1 }]
      const order = newOrder(db, wanted, { buyerUserId, ...history }, random)
      const sale = caseOn(order, { ...given, createTime: daysFromNow(-4) })
      if (differencePayStatus)
        Object.assign(order, { returnFreightDue: sale.freightDifference, returnFreightAfterSaleId: sale.id })
      db.studyOrders.push(order)
      return sale
    })
  })
  return [...refunded, ...others, ...pending]
})
