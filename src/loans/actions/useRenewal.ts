import type { Ref } from 'vue'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { payOrder, payRow } from '@/foundation/pay/payments'
import { getData, success } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import type { AccessSettings } from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { showModal, showToast } from '@/runtime/overlays'
import { pavilionDetail } from '@/foundation/records/pavilions'
import { loanActions, type OrderLoan } from '../shared/orderLoan'
import type { PayLoan } from './useLoanPayment'

const usualDays = 10

/** The days by which a loan may be renewed once; nothing when that could not be found out. */
async function offer({ warehouseCode, time }: OrderLoan) {
  const pavilion = await pavilionDetail(warehouseCode)
  if (!success(pavilion)) return undefined
  if (!pavilion.data || !isMembersOnly(pavilion.data)) return usualDays
  const { ownerId: id } = pavilion.data
  const setting = await getData<AccessSettings>('/client/userOrganizeSetting/detail', { id })
  return success(setting) ? Number(setting.data?.maxRenewDay) - time : undefined
}

/** The special renewal, which a loan gets once. */
export function useRenewal(order: Ref<OrderLoan | undefined>, payLoan: PayLoan) {
  return useAction(async () => {
    const { id: orderId } = order.value!
    const canBorrowTime = await offer(order.value!)
    if (canBorrowTime === undefined) return
    if (!(canBorrowTime > 0)) return showToast('借阅时长已达上限，不能再续借')
    const content = `检测到您对这本书爱的深沉！\n特批续借 ${canBorrowTime} 天，快点击收下吧～`
    if (!(await showModal({ title: '续借', content }))) return
    await payLoan({
      key: `loanRenewal:${orderId}`,
      row: payRow.balance,
      owes: (read) => loanActions(read).includes('renew'),
      request: () => payOrder('payrenew', { orderId, time: canBorrowTime }),
      title: '续借中...',
      paid: () => showToast('续借成功'),
    })
  })
}
