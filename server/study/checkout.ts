// Pricing and making study orders; they are paid in personalBookstoreOrder.ts.
import { mul } from '@/foundation/money'
import { deliveryTypes, freightTypes } from '@/shell/cards/studyListing'
import { freightBearers } from '@/study/orders/record/freightCodes'
import { sum } from '../framework/amounts'
import { post, refuse, type Call } from '../framework/routes'
import { isOnSale, isTrading, listingOf, studyById } from './studies'
import { newOrder, placeOrder } from './studyOrders'

type OrderCall = Call<{ items?: { listingId: string; quantity: number }[] }>

function checkedLines({ db, user, fields, body }: OrderCall) {
  const delivery = Number(fields.deliveryType)
  const byCourier = delivery === deliveryTypes.courier
  if (byCourier && !(fields.receiverName && fields.receiverAddress)) refuse('请选择收货地址')
  if (!body.items?.length) refuse('请选择商品')
  return body.items.map(({ listingId, quantity }) => {
    const listing = listingOf(db, listingId) ?? refuse('商品不存在')
    if (listing.sellerUserId === user.userId) refuse('不能购买自己的商品')
    if (!isTrading(studyById(db, listing.bookstoreId)!)) refuse('该书房暂未营业')
    if (!isOnSale(listing) || !(quantity >= 1 && quantity <= listing.stock)) refuse('商品已售出或库存不足')
    if (![deliveryTypes.either, delivery].includes(listing.deliveryType)) refuse('商品不支持该取货方式')
    const freight = byCourier && listing.freightType === freightTypes.fixed ? listing.fixedFreight : 0
    const isCollect = byCourier && listing.freightType === freightTypes.onDelivery
    return { listing, quantity, freight, isCollect, totalAmount: mul(listing.salePrice, quantity) }
  })
}

function priceOf(lines: ReturnType<typeof checkedLines>) {
  const productAmount = sum(lines.map(({ totalAmount }) => totalAmount))
  const freightAmount = sum(lines.map(({ freight }) => freight))
  return { productAmount, freightAmount, payAmount: sum([productAmount, freightAmount]) }
}

post('/client/personalBookstore/order/calculate', (call: OrderCall) => priceOf(checkedLines(call)))

/** One order for each study. */
post('/client/personalBookstore/order/create', (call: OrderCall) => {
  const { db, user, fields } = call
  const all = checkedLines(call)
  const { courier, pickup } = deliveryTypes
  return [...new Set(all.map(({ listing }) => listing.bookstoreId))].map((bookstoreId) => {
    const lines = all.filter(({ listing }) => listing.bookstoreId === bookstoreId)
    const { receiverName, receiverMobile, receiverAddress, addressCodes, buyerRemark } = fields
    const order = newOrder(db, lines, {
      buyerUserId: user.userId,
      freightAmount: priceOf(lines).freightAmount,
      collectType: Number(fields.deliveryType) === pickup ? pickup : courier,
      ...(lines.some(({ isCollect }) => isCollect) && { freightBearType: freightBearers.buyer }),
      receiverName,
      receiverMobile,
      receiverAddress,
      addressCodes,
      buyerRemark,
    })
    db.studyCarts = db.studyCarts.filter(
      ({ id, userId }) => userId !== user.userId || !lines.some(({ listing }) => listing.id === id),
    )
    placeOrder(call, order)
    return order
  })
})
