// Plain rules, which the local server uses too. Pages import them from bookShare.ts.
import { momentOf } from '@/foundation/format/dates'
import { collectTypes } from '@/foundation/records/collectTypes'
import type { BookShare } from './bookShare'

export const shareOrderStatus = {
  /** The courier has weighed the parcel. */
  freightDue: 0,
  inTransit: 1,
  /** To be brought or fetched; also after the pavilion reported the books missing. */
  waiting: 2,
  received: 3,
  checkSaved: 4,
  checkCommitted: 5,
  checkRejected: 6,
  audited: 7,
  labelled: 8,
  shared: 9,
  ended: 10,
  cancelled: 11,
  checkFailed: 12,
  delivered: 13,
  /** The sharer says that the books are at the pavilion. */
  droppedOff: 14,
  taken: 15,
} as const

export type ShareState = keyof typeof shareOrderStatus

/** How many books one order may hold. */
export const bookLimits = { min: 1, max: 500 }

type Share = Partial<BookShare> | null | undefined

// Number('') and Number(null) are 0, which is a status.
export const isShareIn = (share: Share, ...states: ShareState[]) =>
  states.some((state) => String(shareOrderStatus[state]) === String(share?.status))

export const isByCourier = (share: Share) => Number(share?.collectType) === collectTypes.courier
export const isSelfDelivered = (share: Share) => Number(share?.collectType) === collectTypes.self

export const isBeingChecked = (share: Share) =>
  isShareIn(share, 'received', 'checkSaved', 'checkCommitted', 'checkRejected')

export const hasPassedCheck = (share: Share) => isShareIn(share, 'audited', 'labelled', 'shared', 'ended')

export const isUnderWay = (share: Share) =>
  isShareIn(share, 'freightDue', 'inTransit', 'waiting', 'droppedOff') || isBeingChecked(share)

/** The pavilion did not find the books: the next confirmation must say where they were left. */
export const isReportedMissing = (share: Share) => isShareIn(share, 'waiting') && !!share?.unReceivedReason

/** The number of books that pages show. */
export const bookCountOf = (share: Share) =>
  hasPassedCheck(share) ? share?.checkQualifiedNo : share?.shareBookNo

/** The number of volumes, where sets make it larger than that of the books. */
export function volumeCountOf(share: Share) {
  const additional = Number(share?.qualifiedAdditionalNum)
  return additional ? (Number(bookCountOf(share)) || 0) + additional : undefined
}

const day = 86_400_000

/** Until when the sharer may bring the books, and fetch the rejected ones: timestamps, NaN without the date. */
export const dropOffDeadline = (share: Share) => momentOf(share?.createTime) + 15 * day
export const rejectedDeadline = (share: Share) => momentOf(share?.verifyTime) + 15 * day

/** Milliseconds left as whole days, on the last day as a clock; empty when none are left. */
export function selfTakeBufferDay(left: number) {
  if (!(left > 0)) return ''
  return left >= day ? `${Math.floor(left / day)}天` : new Date(left).toISOString().slice(11, 19)
}
