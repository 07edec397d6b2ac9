import { mul } from '@/foundation/money'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import type { Settlement, SettlementRow } from '@/foundation/records/settlementHandOver'
import { byCourier, type Choices } from '../checkout/choices'

export const amountOf = (row?: SettlementRow) => Number(row?.amount) || 1

/** A campaign's factor comes before the standing one. */
export function newBookPrice({ fixedPrice, activityDiscount, defaultDiscount }: SettlementRow) {
  const campaign = Number(activityDiscount)
  const factor = campaign > 0 && campaign < 1 ? campaign : Number(defaultDiscount) || 1
  return fixedPrice == null ? undefined : mul(fixedPrice, factor)
}

const itemFee = (row: SettlementRow, imgId?: string | null) => ({
  newCategoryId: row.newBookId || row.id,
  amount: amountOf(row),
  imgId,
})

/** For the fee calculation and the order alike; what isn't chosen is left out. */
export const newBookBody = ({ bookList }: Settlement, choices: Choices) => ({
  addressId: choices.userAddress?.id,
  itemFees: bookList.map((row) => itemFee(row, row.smallImgId || row.frontImgId)),
  cardIds: choices.selectka,
  couponId: choices.selectquan?.couponId,
  transportCouponId: choices.select2quan?.couponId,
})

export const groupBody = ({ bookList, groupId }: Settlement, choices: Choices, pavilion?: Pavilion) => ({
  collectType: choices.chooseIndex + 1,
  itemFees: bookList.map((row) => itemFee(row, row.smallImgId ?? '')),
  groupId,
  amount: amountOf(bookList[0]),
  cardIds: choices.selectka,
  ...(byCourier(choices)
    ? { addressId: choices.userAddress?.id, transportCouponId: choices.select2quan?.couponId }
    : { warehouseCode: pavilion?.warehouseCode, warehouseType: pavilion?.warehouseType }),
})
