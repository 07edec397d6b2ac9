import { isForSale } from '@/foundation/records/bookItem'
import { fetchTypes, isMembersOnly } from '@/foundation/records/bookWarehouse'
import { comesByCourier, isByScan, orderedBy, verifyTypes } from '@/loans/shared/loanCodes'
import { isSecondIn } from '@/orders/shared/secondStatus'
import { vipTypes } from '@/payment/feeCalculateDetail'
import { less, sum } from '../framework/amounts'
import { orderNumber } from '../framework/ids'
import { post, refuse, type Call } from '../framework/routes'
import { cancelSecond } from '../orders/orderSecond'
import type { BookItem } from '../records/copies'
import { pavilionOf } from '../records/pavilions'
import { titleOf } from '../records/titles'
import { makeOrderSecond, usedPrice } from '../records/usedOrders'
import { deliveryOf, emptyBasket, purchaseFee, spendVouchers, toldFee } from './purchaseFees'

interface Wish {
  orderLoanItems?: {
    wareHouseCode: string
    bookItems: { categoryId: string; bookItemId?: string; secondHandFineness?: number | string }[]
  }[]
}

/** The copies that each pavilion would sell, and their price. */
function priced(call: Call<Wish>) {
  const { db, body, fields } = call
  if (!body.orderLoanItems?.length) refuse('请选择图书')
  const parts = body.orderLoanItems.map(({ wareHouseCode, bookItems }) => {
    const pavilion = pavilionOf(db, wareHouseCode) ?? refuse('书阁不存在')
    const copies: BookItem[] = []
    for (const { categoryId, bookItemId, secondHandFineness } of bookItems) {
      const title = titleOf(db, categoryId) ?? refuse('图书不存在')
      const copy = db.copies.find(
        (one) =>
          one.categoryId === categoryId &&
          one.warehouseId === wareHouseCode &&
          isForSale(one) &&
          (!bookItemId || one.id === bookItemId) &&
          (!secondHandFineness || one.secondHandFineness === Number(secondHandFineness)) &&
          !copies.includes(one),
      )
      copies.push(copy ?? refuse(`《${title.categoryName}》库存不足，请重新选择`))
    }
    return { pavilion, copies, orderFee: sum(copies.map((copy) => usedPrice(db, copy))) }
  })
  const byCourier = comesByCourier(fields)
  if (byCourier && parts.length > 1) refuse('多书阁不支持快递')
  const books = sum(parts.map(({ orderFee }) => orderFee))
  const fee = purchaseFee(call, {
    books,
    byCourier,
    freeTransRate: 'shbOrderFreeTransRate',
    coupons: 'reading',
  })
  return { parts, byCourier, books, fee }
}

post<Wish>('/client/orderSecond/addFeeCalculate', (call) => {
  const { parts, books, fee } = priced(call)
  return {
    ...toldFee(fee),
    orderFee: books,
    vipType: isMembersOnly(parts[0]!.pavilion) ? vipTypes.internal : vipTypes.ordinary,
    orderSecondFees: parts.map(
      ({ pavilion: { warehouseCode, addressFullName, contactNumber, workTime }, copies }) => ({
        warehouseCode,
        addressFullName,
        contactNumber,
        workTime,
        transFeeReduceRuleType: fee.transFeeReduceRuleType,
        itemFees: Object.fromEntries(copies.map(({ categoryId }) => [categoryId, { deposit: 0 }])),
      }),
    ),
  }
})

post<Wish>('/client/orderSecond/add', (call) => {
  const {
    db,
    server,
    fields,
    user: { userId },
  } = call
  const { parts, byCourier, fee } = priced(call)
  const delivery = deliveryOf(call, byCourier)
  if (fee.couponDeduction && parts.length > 1) refuse('多书阁订单暂不支持优惠')
  const orderGroupId = parts.length > 1 ? orderNumber() : ''
  const scanned = isByScan(fields)
  let cardsLeft = fee.cardTotalMoney
  const orders = parts.map(({ pavilion, copies, orderFee }) => {
    const id = orderNumber()
    // The cards pay one order after the other.
    const cardTotalMoney = orderGroupId ? Math.min(cardsLeft, orderFee) : cardsLeft
    cardsLeft = less(cardsLeft, cardTotalMoney)
    const awaitsScan = scanned && pavilion.orderFetchType === fetchTypes.byScan
    return makeOrderSecond(db, copies, {
      id,
      userId,
      orderGroupId,
      warehouseItemType: scanned ? orderedBy.scan : orderedBy.choice,
      orderVerifyType: awaitsScan ? verifyTypes.awaitsScan : verifyTypes.none,
      ...delivery,
      ...spendVouchers(call, { ...fee, cardTotalMoney }, id, 'usedBook'),
    })
  })
  db.orderSeconds.push(...orders)
  emptyBasket(
    db,
    userId,
    'usedCopy',
    parts.flatMap(({ copies }) => copies.map(({ categoryId }) => categoryId)),
  )
  server.timers.after(Number(db.parameters.blSettlementLockDuration) * 60, () => {
    for (const order of orders)
      if (isSecondIn(order, 'unpaid')) cancelSecond(db, order, '超时未支付，订单自动取消')
  })
  return { orderId: orderGroupId || orders[0]!.id }
})
