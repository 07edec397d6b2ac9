import type { DateText } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'

/** One movement of a reading card's balance. */
export interface CardFinance {
  id?: string
  orderId?: string | null
  /** 1 loan, 2 new book, 3 used book */
  orderType?: Code
  /** 1 spent, 2 refunded */
  type?: Code
  date?: DateText
  amount?: Amount
}

export const isSpent = ({ type }: CardFinance) => Number(type) === 1

export const cardFinanceName = ({ orderType, type }: CardFinance) =>
  [['借阅', '新书', '二手书'][Number(orderType) - 1], ['支出', '退款'][Number(type) - 1]].join('')
