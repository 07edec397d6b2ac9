import { loanObstacle, type BookItem } from '@/foundation/records/bookItem'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { addBook } from '@/foundation/records/bookQueries'
import { findBooksBasket } from '@/foundation/records/findBooksBasket'
import { getData, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { useBorrowGate } from '@/organisations/shared/warehouseAccess/useBorrowGate'
import type { GatedPavilion } from '@/organisations/shared/warehouseAccess/useWarehouseAccess'
import { showToast } from '@/runtime/overlays'

/**
 * Puts a copy into the basket where it belongs: that on the phone when its pavilion lends to members only, where it may
 * take the place of another one, else that of the server. True when it has come in; else the reader has been told why.
 */
export function usePutAside() {
  const canBorrow = useBorrowGate()

  return async function putAside(copy: BookItem, instead?: string): Promise<boolean> {
    const { id, categoryId, warehouseId: warehouseCode } = copy
    const reply = await getData<GatedPavilion | null>('/client/bookWarehouse/detail', { warehouseCode })
    if (!success(reply)) return false
    const pavilion = reply.data as GatedPavilion | null
    if (!isMembersOnly(pavilion)) return addBook(store.loginStatus, categoryId, 0, id, '', warehouseCode)

    // Nothing is sold there: what can't be borrowed would wait for good.
    const obstacle = loanObstacle(copy)
    if (obstacle) showToast(obstacle, { duration: 2000 })
    if (obstacle || !(await canBorrow(pavilion!))) return false
    if (!instead || !findBooksBasket.has(instead)) return findBooksBasket.add(id)
    findBooksBasket.replace(instead, id)
    showToast('添加成功', { icon: 'success', duration: 2000 })
    return true
  }
}
