import { showToast } from '@/runtime/overlays'
import { useWarehouseAccess, type GatedPavilion } from './useWarehouseAccess'

/**
 * What every loan goes through before its checkout opens, and every copy before it comes into the phone's basket: true
 * when the reader may borrow in the pavilion. Whoever may not is told why, or offered to join.
 */
export function useBorrowGate() {
  const { isJoinOrganization, showApplyOrganization } = useWarehouseAccess()

  return async function canBorrow(pavilion: GatedPavilion): Promise<boolean> {
    const answer = await isJoinOrganization(pavilion)
    if (answer === 'alreadyApply') showToast('组织加入申请已提交，请等待审核', { duration: 2000 })
    // The offer stands for itself: what asked here has ended.
    if (answer === 'needApply') void showApplyOrganization(pavilion)
    return answer === 'noNeedApply'
  }
}
