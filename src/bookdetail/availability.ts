import {
  borrowableCopies,
  unavailableText,
  unheldCopies,
  type Title,
} from '@/foundation/records/bookCategory'
import {
  isForSale,
  isLentFree,
  isOnShelf,
  isOnSpotOnly,
  isSealedNew,
  type BookItem,
} from '@/foundation/records/bookItem'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { freeOfGrade, gradesByPrice, sealedNew } from '@/foundation/records/fineness'
import type { Entry } from './entry'

/** Where and for what the title is looked at. */
export interface View extends Pick<
  Entry,
  'findBooks' | 'findwarehouseType' | 'isHaveScanAgain' | 'isScanBook'
> {
  data?: Title
  shujiahao?: BookItem
  bookStatusForm?: BookItem
  freeBookNum: number
  notFreeBookNum: number
  secondHandBookNum: number
  availablePurchaseCount: number
}

/**
 * - `region`: what pavilions (and studies) of the region have
 * - `pavilion`: what one pavilion has
 * - `scanned`: the copy that the reader holds, in its pavilion
 * - `members`: a pavilion that lends to the members of its organisation
 */
type Situation = 'region' | 'pavilion' | 'scanned' | 'members'

export function situationOf({
  findBooks,
  findwarehouseType,
  isHaveScanAgain,
}: Pick<View, 'findBooks' | 'findwarehouseType' | 'isHaveScanAgain'>): Situation {
  if (isMembersOnly({ warehouseType: findwarehouseType })) return 'members'
  if (!findBooks) return 'region'
  return isHaveScanAgain ? 'scanned' : 'pavilion'
}

/** What a loan costs: the rent, nothing, nothing up to the rent, or no price but why there is none. */
type LoanPrice = { rent: true; fromFree?: true } | { texts: string[] }

const free = { texts: ['免费'] }

export function loanPrice(view: View): LoanPrice {
  const { data = {}, shujiahao: copy, freeBookNum, notFreeBookNum, isHaveScanAgain } = view
  const situation = situationOf(view)
  if (situation === 'scanned') return scannedPrice(copy)
  const reason = unavailableText(data)
  if (reason) return { texts: [reason] }
  if (situation === 'members') {
    if (!isHaveScanAgain) return free
    if (!isOnShelf(copy)) return { texts: ['此书不可借'] }
    return isOnSpotOnly(copy) ? { texts: ['仅可店内阅读'] } : free
  }
  if (!freeBookNum) return { rent: true }
  return notFreeBookNum ? { rent: true, fromFree: true } : free
}

function scannedPrice(copy?: BookItem): LoanPrice {
  const texts = isOnSpotOnly(copy) ? ['仅可店内阅读'] : []
  if (!isOnShelf(copy)) return { texts: [...texts, '此书不可借'] }
  if (isSealedNew(copy)) return { texts: [...texts, '新书不可借'] }
  if (texts.length) return { texts }
  return isLentFree(copy) ? free : { rent: true }
}

/** Whether the copy in focus can be bought. */
export const canBuyCopy = ({ bookStatusForm: copy }: View) => isForSale(copy) && !isOnSpotOnly(copy)

/** The condition whose price stands for the pavilion's copies; a scanned copy has its own. */
export function pricedGrade({ data = {}, isScanBook, shujiahao }: View) {
  if (isScanBook && shujiahao) return shujiahao.secondHandFineness
  return gradesByPrice.find((code) => code === sealedNew || freeOfGrade(data, code) > 0)!
}

/** Whether "立即借阅" and "立即购买" look as if they had an effect; tapped they tell why not. */
export function buttonLooks(view: View): { borrow: boolean; buy: boolean } {
  const { data = {}, bookStatusForm: copy, isHaveScanAgain } = view
  const isLeft = unheldCopies(data) > 0
  switch (situationOf(view)) {
    case 'region':
      return { borrow: isLeft, buy: view.availablePurchaseCount > 0 }
    case 'pavilion':
      return { borrow: isLeft, buy: view.secondHandBookNum > 0 }
    case 'scanned':
      return { borrow: isOnShelf(copy) && !isSealedNew(copy), buy: isForSale(copy) }
    case 'members':
      return { borrow: isLeft && (!isHaveScanAgain || isOnShelf(view.shujiahao)), buy: false }
  }
}

/** Links and distances beside the two headings; empty where there is nothing to say. */
export function loanLinks(view: View & { bookDistance: { shareDistance: string } }) {
  const { data = {}, findBooks, isHaveScanAgain, bookDistance } = view
  const copies = borrowableCopies(data)
  const isMembers = situationOf(view) === 'members'
  const isCounted = copies > 0 && (isMembers || isHaveScanAgain || findBooks)
  return {
    copies: isCounted ? `${copies}本可借` : '',
    leads: isCounted && !(isMembers && isHaveScanAgain),
    distance: !findBooks && unheldCopies(data) > 0 ? bookDistance.shareDistance : '',
  }
}
