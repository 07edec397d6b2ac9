import { mul, numadd, numsub, type Amount } from '@/foundation/money'
import type { Parameters } from '@/foundation/request/parameters'

export const firstKilogram = 12
const bounds = { min: 0.1, max: 100 }

/** A typed weight within its bounds; a text that is no number stays. */
export function boundedWeight(text: string) {
  const weight = Number(text)
  return String(weight < bounds.min ? bounds.min : weight > bounds.max ? bounds.max : text)
}

/** The freight of a parcel: the fee beyond the first kilogram, the list total and the discounted total. */
export function freightOf(weight: Amount, rate?: number) {
  const kilograms = Number(weight)
  if (!Number.isFinite(kilograms)) return undefined
  const additional =
    kilograms > 30 ? numadd(58, mul(numsub(kilograms, 30), 3)) : mul(numsub(Math.max(1, kilograms), 1), 2)
  const total = numadd(firstKilogram, additional)
  return { additional, total, discounted: rate ? mul(total, rate) : undefined }
}

/** What so many books of the average list price earn; NaN when a parameter is missing. */
export function subsidyOf(parameters: Partial<Parameters>, count: number) {
  const units =
    Number(parameters.shShareBookItemAveragePage) / Number(parameters.shBookConstructionSubsidyPage)
  return mul(mul(parameters.shBookConstructionSubsidyMoney, count), units)
}
