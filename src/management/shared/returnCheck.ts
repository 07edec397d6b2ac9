import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'

/** One photo of one fault of a copy. */
export type ProblemRecord = Sparse<{
  /** Only once the server has it. */
  id: string | number
  /** An id of the server's dictionary 9. */
  problemType: Code
  problemname: string
  /** Where in the book. */
  problemAddr: string
  imgGroupId: string
  operatorName: string
  createTime: string
  rowIndex: number
}>

/** The check of one copy, as it is sent. What has no value is an empty text. */
export interface CheckRecord {
  bookItemId?: string | null
  orderId?: string | null
  checkResult: Code
  orderItemId?: string | null
  itemCheckBeans: ProblemRecord[]
  /** 2 damaged, 3 lost */
  compensateReasion: Code
  compensateFee: Amount
  compensatePriceSource: string
  purchasePrice: Amount
  /** Saved problems that the keeper has removed, each id after a comma. */
  deleteCheckHistoryIds: string
  dealType?: '0'
  /** The copy's status in its order. */
  status?: Code
}

export interface OrderCheck {
  orderId: string
  deleteCheckHistoryIds: string
  returnCheckItemBeans: CheckRecord[]
}
