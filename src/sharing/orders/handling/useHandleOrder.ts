import { useAction } from '@/foundation/async/useAction'
import type { Amount } from '@/foundation/money'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { postJson } from '@/foundation/request'
import { getStorage, setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import { handleItemsOf, type Decision } from './decisions'
import { useShipBackPayment } from './useShipBackPayment'

/** Creates the ship-back order, which carries every decision, and pays its freight. */
export function useHandleOrder(cancelBook: readonly Decision[]) {
  const page = usePage()
  const leave = useLeaving()
  const handleItems = handleItemsOf(cancelBook)
  // Past the decision page.
  const payment = useShipBackPayment(() => leave(0, 2))

  async function unpaidOrder(addressId: string, transFee: Amount) {
    const fields = { handleItems, transFee, addressId }
    const request = JSON.stringify(fields)
    const known = getStorage('unpaidShipBack')
    if (known?.request === request) return known
    const reply = await postJson<{ returnId?: string }>('/client/handleOrder/add', fields)
    if (reply.resultDes !== '操作成功') return
    const handleId = reply.data?.returnId
    if (!handleId) return void showToast('订单创建失败，请重试')
    const made = { handleId, transFee, itemIds: handleItems.map(({ itemId }) => itemId).join(), request }
    setStorage('unpaidShipBack', made)
    return made
  }

  const create = useAction(async (addressId: string, transFee: Amount) => {
    const order = await unpaidOrder(addressId, transFee)
    if (order && topPage() === page) payment.openFreight(order)
  })

  return { payment, create }
}
