import type { Ref } from 'vue'
import { isMembersOnly, type BookWarehouse } from '@/foundation/records/bookWarehouse'
import { payOrder } from '@/foundation/pay/payments'
import { getData, success } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import type { AccessSettings } from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { showModal, showToast } from '@/runtime/overlays'
import { loanActions, type OrderLoan } from '../shared/orderLoan'
import type { usePayOnce } from './usePayOnce'

const usualDays = 10

/** The days by which a loan may be renewed once; nothing when that could not be found out. */
async function offer({ warehouseCode, time }: OrderLoan) {
  const pavilion = await getData<BookWarehouse | null>('/client/bookWarehouse/detail', { warehouseCode })
  if (!success(pavilion)) return undefined
  if (!pavilion.data || !isMembersOnly(pavilion.data)) return usualDays
  const { ownerId: id } = pavilion.data
  const setting = await getData<AccessSettings | null>('/client/userOrganizeSetting/detail', { id })
  return success(setting) ? Number(setting.data?.maxRenewDay) - time : undefined
}

/** The one renewal that the service gives away. */
export function useRenewal(order: Ref<OrderLoan | undefined>, payOnce: ReturnType<typeof usePayOnce>) {
  return useAction(async () => {
    const { id: orderId } = order.value!
    const canBorrowTime = await offer(order.value!)
    if (canBorrowTime === undefined) return
    if (!(canBorrowTime > 0)) return showToast('借阅时长已达上限，不能再续借')
    const content = `检测到您对这本书爱的深沉！\n特批续借 ${canBorrowTime} 天，快点击收下吧～`
    if (!(await showModal({ title: '续借', content }))) return
    await payOnce({
      owes: (read) => loanActions(read).includes('renew'),
      request: () => payOrder('payrenew', { orderId, time: canBorrowTime }),
      title: '续借中...',
      paid: () => showToast('续借成功'),
    })
  })
}
