import { playTime } from '@/foundation/format/durations'
import { fixed, mul } from '@/foundation/money'
import type { FinenessDiscount } from '@/foundation/store'
import type { WaterfallFields } from './homeWaterfall'

/** The price of the cheapest used copy in stock; empty without the table of discounts. */
export function usedPrice(fields: WaterfallFields, discounts: readonly FinenessDiscount[]) {
  const left = (stock = 0, frozen = 0) => stock - frozen > 0
  let grade = 3
  if (left(fields.qualifiedStock, fields.qualifiedFrozen)) grade = 2
  else if (left(fields.relativelyNewStock, fields.relativelyNewFrozen)) grade = 1
  else if (left(fields.extremelyNewStock, fields.extremelyNewFrozen)) grade = 0
  const discount = discounts[grade]
  return discount ? fixed(mul(fields.secondPrice, discount.disCount)) : ''
}

export function goodsPrice({ cashPrice, pointsRequired, isPointsExchange }: WaterfallFields) {
  const withPoints = Number(isPointsExchange) === 1
  const points = withPoints && pointsRequired ? `（${pointsRequired}积分）` : ''
  return fixed(cashPrice ?? 0) + points
}

/** "02:05" */
export const playingTime = ({ audioDuration }: WaterfallFields) => playTime(audioDuration)
