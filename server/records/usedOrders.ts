import { mul, numadd } from '@/foundation/money'
import { orderNumber } from '../framework/ids'
import { records } from '../framework/records'
import { daysFromNow } from '../framework/time'
import { loanItem, type LoanOrderItem } from './loans'
import { titleOf } from './titles'

declare module '../framework/records' {
  interface Db {
    orderSeconds: OrderSecond[]
    orderSecondItems: LoanOrderItem[]
  }
}

/** A purchase of used copies from a pavilion. */
export interface OrderSecond {
  id: string
  userId: string
  /** Of a checkout that made several orders. */
  orderGroupId: string
  /** 1 unpaid, 8 to be taken, 7 done, 9 cancelled */
  status: number
  /** 1 taken at the pavilion, 2 by courier */
  collectType: 1 | 2
  /** 3 made by scanning a copy inside the pavilion */
  warehouseItemType: 1 | 3
  /** 2 waits for the keeper's scan, 3 scanned */
  orderVerifyType: 1 | 2 | 3
  /** 1 the keeper still gathers the books, 2 they can be taken */
  transDistributionType: 1 | 2
  warehouseCode: string
  amount: number
  orderFee: number
  payMethod: 1 | 2
  orderTime: string
  payTime: string
  remark: string
}

/** 林间 has bought two used copies and has not fetched them yet. */
records('orderSeconds', (db, random) => {
  const [id, warehouseCode] = [orderNumber(random), '002']
  const copies = db.copies
    .filter(
      (copy) => copy.warehouseId === warehouseCode && copy.status === 1 && copy.secondHandBookType === 1,
    )
    .slice(0, 2)
  for (const copy of copies) copy.status = 2
  db.orderSecondItems.push(...copies.map((copy) => loanItem(db, id, copy)))
  const fees = copies.map((copy) => mul(titleOf(db, copy.categoryId)!.secondPrice, 0.8))
  return [
    {
      id,
      userId: 'U1001',
      orderGroupId: '',
      status: 8,
      collectType: 1,
      warehouseItemType: 1,
      orderVerifyType: 1,
      transDistributionType: 2,
      warehouseCode,
      amount: copies.length,
      orderFee: Number(numadd(0, 0, ...fees)),
      payMethod: 2,
      orderTime: daysFromNow(-0.1),
      payTime: daysFromNow(-0.1),
      remark: '',
    },
  ]
})

records('orderSecondItems', () => [])
