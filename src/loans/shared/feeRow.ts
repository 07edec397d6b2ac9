import type { Amount } from '@/foundation/money'

/** A fee row: an amount, or a waiver's text with the amount struck through (`before`). */
export interface FeeRow {
  name: string
  note?: string
  /** Below 0 for what is taken off. */
  amount?: Amount
  /** The price before a discount, struck through beside the amount. */
  original?: Amount
  words?: string
  before?: Amount
}
