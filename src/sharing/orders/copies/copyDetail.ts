import type { DateText } from '@/foundation/format/dates'
import { parseRecord } from '@/foundation/format/json'
import type { Amount } from '@/foundation/money'
import { isPhotographed } from '@/foundation/records/bookCategory'
import type { Sparse } from '@/foundation/records/sparse'
import type { SharedCopy, SoldCopy } from '../sharedCopy'
import { dealStates, dealStateText, dealTypes, type UnQualified } from '../unQualified'

/** What the copy page shows: a shared copy, or the handling record of one. */
export type CopyDetail = SharedCopy &
  SoldCopy &
  UnQualified &
  Sparse<{
    /** Set once the copy has been lent. */
    lastOrderLoadTime: DateText
    rent: Amount
    discount: Amount
    defaultDiscount: Amount
    contentIntroduction: string
  }>

/** The record in the query; empty when that is not one. */
export const handedOver = (item?: string): CopyDetail => parseRecord<CopyDetail>(item) ?? {}

export const isPhotographing = (copy: CopyDetail) => !isPhotographed(copy) && !copy.lastOrderLoadTime

const isConfirmed = ({ userConfirmationTime }: UnQualified) =>
  !!userConfirmationTime && userConfirmationTime !== 'null'

export const isDonated = (record: UnQualified) =>
  isConfirmed(record) &&
  Number(record.dealType) === dealTypes.donate &&
  Number(record.dealStatus) === dealStates.done

/** Where a handed-over record stands; `juanaddress` names the organisation that received a donation. */
export function stateLine(record: UnQualified, juanaddress: string) {
  if (!isConfirmed(record)) return '已下架'
  return isDonated(record) ? `已捐赠 ${juanaddress}` : dealStateText(record)
}
