import { situationOf, type View } from '../availability'
import { borrowableCopies, unheldCopies } from '@/foundation/records/bookCategory'
import { isForSale, isOnShelf, isOnSpotOnly, loanObstacle } from '@/foundation/records/bookItem'
import { usedCopies } from '@/foundation/records/fineness'

const onSpotOnly = '当前图书仅可在现场翻阅'
export const noStock = '当前图书暂无库存'

/** Copies can be read on the spot, but none can be taken along. */
const isBrowsedOnly = ({ data = {} }: View) => borrowableCopies(data) <= 0 && Number(data.browseStock) > 0

/** The reason why "立即借阅" is refused, if it is. */
export function borrowObstacle(view: View): string | undefined {
  const { data = {}, shujiahao, bookStatusForm } = view
  if (isBrowsedOnly(view)) return onSpotOnly
  if (borrowableCopies(data) <= 0) return noStock
  const situation = situationOf(view)
  if (situation === 'scanned') return loanObstacle(bookStatusForm)
  if (situation === 'members' && view.isHaveScanAgain) {
    if (!isOnShelf(shujiahao)) return '此书不可借'
    if (isOnSpotOnly(shujiahao)) return onSpotOnly
  }
}

/** The reason why "立即购买" is refused, if it is. */
export function purchaseObstacle(view: View): string | undefined {
  if (situationOf(view) === 'region') return view.availablePurchaseCount > 0 ? undefined : noStock
  if (situationOf(view) === 'pavilion' && !usedCopies(view.data ?? {})) return noStock
  if (!isForSale(view.bookStatusForm)) return '此书不可买'
}

/** The reason why "加入书篮" is refused, if it is. */
export function basketObstacle(view: View): string | undefined {
  switch (situationOf(view)) {
    case 'region':
      if (view.availablePurchaseCount > 0) return undefined
      if (isBrowsedOnly(view)) return onSpotOnly
      return unheldCopies(view.data ?? {}) > 0 ? undefined : '暂无可卖/可借'
    case 'pavilion':
      return isBrowsedOnly(view) ? onSpotOnly : undefined
    case 'scanned':
      return isOnSpotOnly(view.bookStatusForm) ? onSpotOnly : undefined
    case 'members':
      if (isBrowsedOnly(view)) return onSpotOnly
      if (!view.shujiahao) return noStock
      return isOnSpotOnly(view.shujiahao) ? onSpotOnly : undefined
  }
}
