import type { DateText } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'

/** One movement of a reading card's balance. */
export interface CardFinance {
  id?: string
  orderId?: string | null
  /** See `paidByCard`. */
  orderType?: Code
  /** See `cardMoves`. */
  type?: Code
  date?: DateText
  amount?: Amount
}

/** What a card has paid for. */
export const paidByCard = { loan: 1, newBook: 2, usedBook: 3 } as const

export const cardMoves = { spent: 1, refunded: 2 } as const

export const isSpent = ({ type }: CardFinance) => Number(type) === cardMoves.spent

export const cardFinanceName = ({ orderType, type }: CardFinance) =>
  [['借阅', '新书', '二手书'][Number(orderType) - 1], ['支出', '退款'][Number(type) - 1]].join('')
