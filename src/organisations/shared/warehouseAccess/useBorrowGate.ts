import { showToast } from '@/runtime/overlays'
import { useWarehouseAccess, type GatedPavilion } from './useWarehouseAccess'

/**
 * The membership check before a loan's checkout or the phone's basket: true when the reader may borrow in the pavilion.
 * Otherwise it shows the reason or the offer to join. Where it `onlyWarns`, the server looks at the membership again, and
 * nobody is barred because it doesn't tell now.
 */
export function useBorrowGate({ onlyWarns = false } = {}) {
  const { isJoinOrganization, showApplyOrganization } = useWarehouseAccess()

  return async function canBorrow(pavilion: GatedPavilion): Promise<boolean> {
    const answer = await isJoinOrganization(pavilion, onlyWarns)
    if (answer === 'alreadyApply') showToast('组织加入申请已提交，请等待审核', { duration: 2000 })
    // Not awaited: the caller's action ends here, and joining is a flow of its own.
    if (answer === 'needApply') void showApplyOrganization(pavilion)
    return answer === 'noNeedApply'
  }
}
