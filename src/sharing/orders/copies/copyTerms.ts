import { borrowTypes, mayBeSold } from '@/foundation/records/bookItem'
import { fixed, mul, type Amount } from '@/foundation/money'
import { post, success } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import type { FinenessDiscount } from '@/foundation/store'
import type { SharedCopy } from '../sharedCopy'

export const borrowTypeOptions = [
  { type: borrowTypes.paid, label: '付费借阅' },
  { type: borrowTypes.free, label: '免费借阅' },
  { type: borrowTypes.onSite, label: '仅现场翻阅' },
]

export const borrowTypeLabel = (code: Code) =>
  borrowTypeOptions.find(({ type }) => type === Number(code))?.label ?? ''

/** Why these copies can't be lent in this way; `freePavilions` are the codes of those that admit free lending. */
export function borrowTypeFault(
  copies: readonly SharedCopy[],
  type: number,
  freePavilions: readonly string[],
) {
  if (
    type === borrowTypes.free &&
    copies.some(({ warehouseId }) => !freePavilions.includes(String(warehouseId)))
  )
    return '书阁不支持设置免费借阅'
  if (type === borrowTypes.onSite && copies.some(mayBeSold)) return '转卖图书不支持设置仅现场翻阅'
}

/** What a sale brings the sharer, from the third grade of the table to the first; empty without table or price. */
export function incomeEstimate(secondPrice: Amount, discounts: readonly FinenessDiscount[], share: Amount) {
  const [best, , worn] = discounts
  if (!best || !worn || secondPrice == null) return ''
  return [worn, best].map(({ disCount }) => `¥ ${fixed(mul(mul(disCount, secondPrice), share))}`).join('-')
}

/** The changes take `type` and either `bookItemId` (ids joined by commas) or the filter of a list. True on success. */
const change = (path: string) => async (fields: { type: number } & Record<string, unknown>) =>
  success(await post(path, fields, true))

export const changeBookFreeTypeByItem = change('/client/bookItem/changeBookFreeTypeByItem')
export const changeBookFreeTypeAllItem = change('/client/bookItem/changeBookFreeTypeAllItem')
export const changeSecondHandByItem = change('/client/bookItem/changeSecondHandByItem')
export const changeSecondHandShareItem = change('/client/bookItem/changeSecondHandShareItem')
