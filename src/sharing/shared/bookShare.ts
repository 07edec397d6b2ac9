import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, post, postJson, type Rows } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { addressOf } from '@/runtime/pages'
import { isUnderWay } from './shareRules'

export * from './shareRules'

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

/** The status page while the books are under way, else the outcome page. */
export const sharePageOf = (share: Partial<BookShare>) =>
  addressOf(isUnderWay(share) ? '/pagesshare/pages/shareOrderResult' : '/pagesshare/pages/shareDetails', {
    shareId: share.id,
  })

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

export const readShare = (shareId: string) => getData<BookShare>('/client/bookShare/detail', { shareId })

export const queryShares = (pageNum: number) =>
  getData<Rows<BookShare>>('/client/bookShare/query', { pageNum, pageSize: 10 })

export const confirmShareArrival = (fields: {
  shareId: string
  shareImage: string
  userReceivedRemark?: string
}) => getData('/client/bookShare/userConfirmShareBookArrive', fields)

export const concelShare = (shareId: string, reasion: string) =>
  post('/client/bookShare/concelShare', { shareId, reasion })
