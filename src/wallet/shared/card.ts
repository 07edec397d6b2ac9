import { momentOf, type DateText } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'

/** A reading card: money that pays for loans and books. */
export interface Card {
  /** The number on the card. */
  id: string | number
  seriesName?: string | null
  /** The face value, and what is left of it. */
  parValue?: Amount
  remaining?: Amount
  createTime?: DateText
  endTime?: DateText
  /** See `cardStatus`. */
  status?: Code
  imageId?: string | null
  /** Its rules; in the detail only. */
  remark?: string | null
}

export const cardStatus = { unused: 3, partlyUsed: 4, spent: 5, beingGiven: 6, expired: 7 } as const

/** Why a card can't be used any more. One that is both spent and expired counts as spent. */
export function stampOf({ remaining, status, endTime }: Card) {
  if (Number(remaining) <= 0) return '已用完'
  return Number(status) === cardStatus.expired || momentOf(endTime) < Date.now() ? '已失效' : ''
}
