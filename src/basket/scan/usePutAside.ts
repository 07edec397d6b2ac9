import { loanObstacle, type BookItem } from '@/foundation/records/bookItem'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { addBook } from '@/foundation/records/bookQueries'
import { findBooksBasket } from '@/foundation/records/findBooksBasket'
import { success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { useBorrowGate } from '@/organisations/shared/warehouseAccess/useBorrowGate'
import { showToast } from '@/runtime/overlays'
import { pavilionDetail } from '@/foundation/records/pavilions'

/**
 * Adds a copy to the server's basket, or for a members-only pavilion to the phone's, where it may replace another.
 * True when it was added; otherwise the reason has been shown.
 */
export function usePutAside() {
  const canBorrow = useBorrowGate({ onlyWarns: true })

  return async function putAside(copy: BookItem, instead?: string): Promise<boolean> {
    const { id, categoryId, warehouseId: warehouseCode } = copy
    const reply = await pavilionDetail(warehouseCode)
    if (!success(reply)) return false
    if (!isMembersOnly(reply.data)) return addBook(store.loginStatus, categoryId, 0, id, '', warehouseCode)

    // Members-only pavilions sell nothing, so a copy that can't be borrowed is refused.
    const obstacle = loanObstacle(copy)
    if (obstacle) showToast(obstacle, { duration: 2000 })
    if (obstacle || !(await canBorrow({ ...reply.data, warehouseCode }))) return false
    if (!instead || !findBooksBasket.has(instead)) return findBooksBasket.add(id)
    findBooksBasket.replace(instead, id)
    showToast('添加成功', { icon: 'success', duration: 2000 })
    return true
  }
}
