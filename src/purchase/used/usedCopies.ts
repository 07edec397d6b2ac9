import { titleId } from '@/foundation/records/bookCategory'
import type { BookItem, PavilionStockRow } from '@/foundation/records/bookItem'
import type { Amount } from '@/foundation/money'
import type { SettlementGroup, SettlementRow } from '@/foundation/records/settlementHandOver'
import { byCourier, type Choices } from '../checkout/choices'
import type { OrderSecondFee, PurchaseFee } from '../checkout/purchaseFee'

export type UsedRow = SettlementRow & { deposit2?: Amount }

/** The copies of one pavilion, with what the server has said of it. */
export interface UsedGroup
  extends SettlementGroup, Pick<OrderSecondFee, 'addressFullName' | 'contactNumber' | 'workTime'> {
  list: UsedRow[]
}

/** The fields that the fee calculation and the order share; an order keeps the covers too. */
export function usedBody(groups: readonly UsedGroup[], time: number, choices: Choices, withCovers = false) {
  const courier = byCourier(choices)
  return {
    orderLoanItems: groups.map(({ warehouseCode, list }) => ({
      wareHouseCode: warehouseCode,
      bookItems: list.map((row) => ({
        categoryId: titleId(row),
        bookItemId: row.bookItemId,
        secondHandFineness: row.secondHandFineness,
        ...(withCovers && { imgId: row.smallImgId || row.frontImgId }),
      })),
    })),
    collectType: courier ? '2' : '1',
    addressId: courier ? choices.userAddress?.id : '',
    couponId: choices.selectquan?.couponId ?? '',
    transportCouponId: (courier && choices.select2quan?.couponId) || '',
    cardIds: choices.selectka ?? '',
    time,
  }
}

/** Gives each group and row what the fee says of it. */
export function applyFees(groups: UsedGroup[], { orderSecondFees }: PurchaseFee) {
  for (const group of groups) {
    const fee = orderSecondFees?.find((one) => one?.warehouseCode === group.warehouseCode)
    if (!fee) continue
    const { addressFullName, contactNumber, workTime, itemFees } = fee
    Object.assign(group, { addressFullName, contactNumber, workTime })
    for (const row of group.list) row.deposit2 = itemFees?.[titleId(row)]?.deposit ?? row.deposit2
  }
}

/** A code's book may name its copy, or only the grade, in `shujiahao`. */
export function takeCopy(row: UsedRow) {
  const { id, latticeId, secondHandFineness } = row.shujiahao ?? {}
  row.bookItemId ||= id
  row.latticeId ||= latticeId
  row.secondHandFineness ??= secondHandFineness
}

export function changeGrade(
  group: UsedGroup,
  row: UsedRow,
  { warehouseCode, warehouse }: Pick<PavilionStockRow, 'warehouseCode' | 'warehouse'>,
  secondHandFineness: number,
) {
  const moves = warehouseCode !== group.warehouseCode
  // The copy that was chosen stands in one pavilion and has one grade.
  if (moves || secondHandFineness !== Number(row.secondHandFineness))
    Object.assign(row, { bookItemId: '', latticeId: '', shujiahao: { secondHandFineness } })
  if (moves) Object.assign(group, { addressFullName: '', contactNumber: '', workTime: '' })
  Object.assign(row, {
    warehouseCode,
    warehouseId: warehouseCode,
    warehouseName: warehouse,
    secondHandFineness,
  })
  Object.assign(group, { warehouseCode, warehouse })
}

export function changeCopy(row: UsedRow, copy: BookItem) {
  const { id, latticeId, secondHandFineness } = copy
  Object.assign(row, { bookItemId: id, latticeId, secondHandFineness, shujiahao: copy })
}
