import { momentOf } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, post, postJson, type Rows } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { addressOf } from '@/runtime/pages'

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

export const collectTypes = { self: 1, courier: 2 } as const

/** How many books one order may hold. */
export const bookLimits = { min: 1, max: 500 }

/** A share order with all its fields, as the local server keeps it. The misspellings are the server's. */
export interface FullBookShare {
  id: string
  status: number
  collectType: 1 | 2
  /** How many books the sharer declared, and how many passed the check. */
  shareBookNo: number
  checkQualifiedNo: number
  /** Volumes of sets beyond the counted books. */
  qualifiedAdditionalNum: number
  /** 1 may be resold, 2 for lending only */
  secondHandBookType: 1 | 2
  /** The code of the receiving pavilion. */
  warehouseId: string
  /** Where the courier fetches the books, and from whom. */
  adress: string
  contactName: string
  mobile: string
  remark: string
  /** Image ids of the drop-off photos, joined by commas. */
  shareImage: string
  /** In list rows: covers and titles of the copies, each followed by a comma. */
  imageId: string
  bookCategoryNames: string
  createTime: string
  verifyTime: string
  /** Why the pavilion says that the books did not arrive, and the sharer's note on where they were left. */
  unReceivedReason: string
  userReceivedRemark: string
  transFee: number
  /** Kilograms. */
  bookWeight: number
  expressCompany: string
  expressOrderId: string

  // Only the keeper's pages read these.
  shareBookFreeType: 1 | 2 | 3
  ownerShareBookNo: string
  checkAccount: string
  /** Why the audit rejected the check. */
  verifyReasion: string
  childrenBookNum: number
  otherBookNum: number
}

type Coded = 'status' | 'collectType' | 'secondHandBookType' | 'shareBookFreeType'

/** A share order as it arrives. Its name and badge: `<status-badge kind="share">`. */
export type BookShare = { id: string } & Sparse<
  Omit<FullBookShare, 'id' | 'transFee' | Coded> & Record<Coded, Code> & { transFee: Amount }
>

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

/** The status page while the books are under way, else the outcome page. */
export const sharePageOf = (share: Share) =>
  addressOf(isUnderWay(share) ? '/pagesshare/pages/shareOrderResult' : '/pagesshare/pages/shareDetails', {
    shareId: share?.id,
  })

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

export interface NewShare {
  addressId?: string
  collectType: 1 | 2
  shareImage: string
  remark: string
  shareBookNo: number
  secondHandBookType: 1 | 2
  /** The organisation on whose behalf the books are shared, or empty. */
  organizeId: string
  warehouseCode?: string
  organizePageId?: string
  mobile?: string
}

export const addShare = (share: NewShare, flag?: 'organizeNo') =>
  postJson<{ shareId?: string; tradeNo?: string }>('/client/bookShare/add', { ...share }, flag)

export const shareDetail = (shareId: string) => getData<BookShare>('/client/bookShare/detail', { shareId })

export const queryShares = (pageNum: number) =>
  getData<Rows<BookShare>>('/client/bookShare/query', { pageNum, pageSize: 10 })

export const confirmShareArrival = (fields: {
  shareId: string
  shareImage: string
  userReceivedRemark?: string
}) => getData('/client/bookShare/userConfirmShareBookArrive', fields)

export const concelShare = (shareId: string, reasion: string) =>
  post('/client/bookShare/concelShare', { shareId, reasion })
