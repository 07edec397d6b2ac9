import { momentOf, timeSub } from '@/foundation/format/dates'
import { borrowDurationParts } from '@/foundation/format/durations'
import { jiequName } from '@/foundation/format/text'

/** A loan that runs, as the home tab and a pavilion's home show it. */
export interface RunningLoan {
  id: string
  /** 20 waits to be taken */
  status: number
  deadline?: string | null
  categoryNames?: string
  amount?: number | string
}

export const waitsForPickup = ({ status }: RunningLoan) => Number(status) === 20

export const loanBooks = ({ categoryNames }: RunningLoan) =>
  categoryNames ? `《${jiequName(categoryNames, 6)}》` : ''

const dueAt = (loan: RunningLoan) => (waitsForPickup(loan) ? Infinity : momentOf(loan.deadline) || Infinity)

/** Overdue loans first, then those due soonest: only a few are shown, and these must be among them. */
export const dueFirst = (loans: readonly RunningLoan[]) =>
  [...loans].sort((one, other) => dueAt(one) - dueAt(other) || 0)

/** What is left of a loan, or how long it is overdue; nothing while its books have not been taken. */
export function loanTime(loan: RunningLoan): { text: string; overdue: boolean } | undefined {
  const seconds = waitsForPickup(loan) || !loan.deadline ? NaN : timeSub(loan.deadline, '', 'second')
  if (Number.isNaN(seconds)) return
  return { text: borrowDurationParts(Math.abs(seconds)).join(''), overdue: seconds < 0 }
}
