import { sum } from '../framework/amounts'
import { newId, orderNumber } from '../framework/ids'
import { records } from '../framework/records'
import { daysFromNow } from '../framework/time'
import { toHome, waybill } from '../records/purchases'

declare module '../framework/records' {
  interface Db {
    studyOrders: StudyOrder[]
    studyAfterSales: StudyAfterSale[]
  }
}

/** One purchase from one personal study. */
export interface StudyOrder {
  id: string
  /** P0 unpaid, P1 paid, P2 pick-up booked, P3 shipped, P4 to be picked up, P5 done, P6 reviewed, P7 closed */
  status: `P${0 | 1 | 2 | 3 | 4 | 5 | 6 | 7}`
  bookstoreId: string
  bookstoreName: string
  sellerUserId: string
  buyerUserId: string
  evaluateId?: string
  items: {
    id: string
    listingId: string
    listingType: number
    productName: string
    productImages: string
    quantity: number
    unitPrice: number
    totalAmount: number
  }[]
  productAmount: number
  freightAmount: number
  payAmount: number
  /** 1 express, 2 pick-up at the study */
  collectType: 1 | 2
  receiverName: string
  receiverMobile: string
  receiverAddress: string
  expressCompany?: string
  expressOrderId?: string
  pickupCode?: string
  /** 1 while an after-sale awaits the seller */
  afterSaleStatus?: number
  closeReason?: string
  closeReasonCode?: string
  /** 1 WeChat, 2 balance */
  payMethod?: 1 | 2
  orderTime: string
  payExpireTime: string
  payTime?: string
  receiveTime?: string
  orderFinishTime?: string
}

export interface StudyAfterSale {
  id: string
  orderId: string
  orderItemId: string
  /** 1 awaits the seller, 8 refunded */
  afterSaleStatus: number
  refundReasonCode: string
  createTime: string
}

/**
 * 林间 has bought in other readers' studies, and sold to those named as `buyerUserId`. `age` is in days, `lines` the
 * number of listings.
 */
const seeds: (Partial<StudyOrder> & Pick<StudyOrder, 'status'> & { age: number; lines?: number })[] = [
  { status: 'P0', age: 0.001 },
  { status: 'P1', lines: 2, age: 0.7 },
  { status: 'P3', age: 2.1 },
  { status: 'P4', collectType: 2, pickupCode: '4827', age: 1.2 },
  { status: 'P5', age: 5 },
  { status: 'P5', afterSaleStatus: 1, age: 6 },
  { status: 'P6', evaluateId: 'SP1', age: 26 },
  { status: 'P7', closeReasonCode: 'FULL_REFUND', age: 33 },
  { status: 'P7', closeReasonCode: 'NO_LONGER_NEEDED', closeReason: '不想要了', payTime: undefined, age: 40 },
  { status: 'P1', buyerUserId: 'U1009', receiverName: '石榴', age: 0.1 },
  { status: 'P4', buyerUserId: 'U1011', receiverName: '苏苏', collectType: 2, pickupCode: '6153', age: 2 },
  { status: 'P3', buyerUserId: 'U1007', receiverName: '老周', age: 2 },
  { status: 'P5', buyerUserId: 'U1009', receiverName: '石榴', age: 4 },
  { status: 'P5', buyerUserId: 'U1011', receiverName: '苏苏', afterSaleStatus: 1, age: 5 },
  { status: 'P5', buyerUserId: 'U1007', receiverName: '老周', age: 18 },
]

records('studyOrders', (db, random) =>
  seeds.map(({ age, lines = 1, ...given }, place): StudyOrder => {
    const id = orderNumber(random)
    const own = db.studyListings.filter(({ sellerUserId }) => sellerUserId === 'U1001')
    const offered = given.buyerUserId ? own.slice(place % 7) : db.studyListings.slice(place)
    const { bookstoreId } = offered[0]!
    const { bookstoreName, ownerUserId } = db.personalBookstores.find((study) => study.id === bookstoreId)!
    const listings = offered.filter((listing) => listing.bookstoreId === bookstoreId)
    const items = listings
      .slice(0, lines)
      .map(({ id: listingId, listingType, title, productImages, salePrice }) => ({
        id: newId('DX', random),
        listingId,
        listingType,
        productName: title,
        productImages,
        quantity: 1,
        unitPrice: salePrice,
        totalAmount: salePrice,
      }))
    const productAmount = sum(items.map(({ totalAmount }) => totalAmount))
    const freightAmount = given.collectType === 2 ? 0 : 6
    const { address, addressPerson, addressPhone } = toHome(db)
    return {
      id,
      bookstoreId,
      bookstoreName,
      sellerUserId: ownerUserId,
      buyerUserId: 'U1001',
      items,
      productAmount,
      freightAmount,
      payAmount: sum([productAmount, freightAmount]),
      collectType: 1,
      receiverName: addressPerson,
      receiverMobile: addressPhone,
      receiverAddress: address,
      orderTime: daysFromNow(-age),
      payExpireTime: daysFromNow(1 / 48 - age),
      ...(given.status !== 'P0' && { payMethod: 2, payTime: daysFromNow(-age) }),
      ...(['P3', 'P5', 'P6'].includes(given.status) && waybill(id)),
      ...given,
    }
  }),
)

records('studyAfterSales', (db, random) =>
  db.studyOrders
    .filter(({ afterSaleStatus }) => afterSaleStatus === 1)
    .map(({ id, items }) => ({
      id: newId('SH', random),
      orderId: id,
      orderItemId: items[0]!.id,
      afterSaleStatus: 1,
      refundReasonCode: 'OTHER',
      createTime: daysFromNow(-0.5),
    })),
)
