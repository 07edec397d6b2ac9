import { displayCode } from '@/foundation/format/latticeCode'
import { fixed, mul } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'
import { _xiatou } from '@/foundation/status/reasonLists'

/** One copy in a loan, or in the purchase of used copies. */
export interface LoanOrderItem {
  /** The copy; readers know it by the last five characters. */
  bookItemId: string
  categoryId: string
  categoryName: string
  author: string
  smallImgId?: string | null
  frontImgId?: string | null
  /** Photo from the copy's intake check. */
  qualifiedImg?: string | null
  /** The lattice where it stands, with its pavilion; empty while the copy is being allocated. */
  bookLatticeId?: string | null
  /** The lock of that lattice. */
  smartLockId?: string | null
  /** The book's top-level class. */
  classification1?: string | null
  loadFee?: number
  rent?: number
  discount?: number | null
  defaultDiscount?: number
  /** The pavilion's check of the returned copy, see `checkResults`. */
  checkResult?: Code
  /** An id of the reasons for taking a copy off the shelf. */
  checkUnqualifiedReason?: string | null
  compensateFee?: number
  /** See `searchResults`. */
  matchStatus?: Code
  /** Within the order, see `loanItemStatus`. */
  status?: Code
}

/** The picture of its cover; without one the copy shows its title and author. */
export const itemCover = ({ smallImgId, frontImgId }: LoanOrderItem) => smallImgId || frontImgId || ''

/** Copies that were bought out or never found are left out: no longer taken or returned. */
export const loanItemStatus = { lent: 1, leftOut: 6 } as const

export const isLent = ({ status }: Pick<LoanOrderItem, 'status'>) => Number(status) !== loanItemStatus.leftOut

/** Whether the pavilion has found it. */
export const searchResults = { found: 1, missing: 2 } as const

export const isFound = ({ matchStatus }: { matchStatus?: Code }) =>
  Number(matchStatus) === searchResults.found
export const isMissing = ({ matchStatus }: { matchStatus?: Code }) =>
  Number(matchStatus) === searchResults.missing

/** `failed`: the reader pays for it, and it doesn't come back to a shelf. */
export const checkResults = { passed: 1, warned: 2, failed: 3 } as const

type Checked = { checkResult?: Code } | null | undefined

export const hasWarning = (copy: Checked) => Number(copy?.checkResult) === checkResults.warned
export const mustBePaidFor = (copy: Checked) => Number(copy?.checkResult) === checkResults.failed

/** Where the copy stands, as readers see it. */
export const itemPlace = ({ bookLatticeId }: LoanOrderItem) => displayCode(bookLatticeId) || '调配中'

/** What was wrong with a returned copy; empty when nothing is known. */
export const checkUnqualifiedReasontext = ({ checkUnqualifiedReason }: LoanOrderItem) =>
  _xiatou[1]!.find(({ id }) => id === String(checkUnqualifiedReason ?? ''))?.name ?? ''

/** What the loan of the copy would cost where it is free. */
export const freeLoanPrice = ({ rent, discount, defaultDiscount }: LoanOrderItem) =>
  fixed(mul(rent, discount || defaultDiscount))
