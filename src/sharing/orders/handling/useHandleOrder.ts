import { ref, shallowRef } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import type { Amount } from '@/foundation/money'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { confirmCancel } from '@/foundation/pay/confirmCancel'
import { payOrder, payRow, postPayment } from '@/foundation/pay/payments'
import { usePayment } from '@/foundation/pay/usePayment'
import { postJson } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import { handleItemsOf, type Decision } from './decisions'

/**
 * The unpaid order and the request that made it. It outlives the page: the server may refuse the same decisions a
 * second time, and no other page pays the order.
 */
let unpaid: { request: string; handleId: string } | undefined

async function handleIdFor(fields: object) {
  const request = JSON.stringify(fields)
  if (unpaid?.request === request) return unpaid.handleId
  const reply = await postJson<{ returnId?: string }>('/client/handleOrder/add', fields)
  if (reply?.resultDes !== '操作成功') return
  const handleId = reply.data?.returnId
  if (handleId) unpaid = { request, handleId }
  else showToast('订单创建失败，请重试')
  return handleId
}

/** Creates the ship-back order, which carries every decision, and pays its freight. */
export function useHandleOrder(cancelBook: readonly Decision[]) {
  const page = usePage()
  const { pay } = usePayment()
  const leave = useLeaving()
  const handleItems = handleItemsOf(cancelBook)
  const payOrderShow = ref(false)
  const order = shallowRef<{ handleId: string; transFee: Amount }>()

  const create = useAction(async (addressId: string, transFee: Amount) => {
    const handleId = await handleIdFor({ handleItems, transFee, addressId })
    if (!handleId || topPage() !== page) return
    order.value = { handleId, transFee }
    payOrderShow.value = true
  })

  function payTransFee(row: number) {
    const { handleId } = order.value!
    return pay({
      // By the books, since another address makes another order for the same debt.
      key: `shipBack:${handleItems.map(({ itemId }) => itemId).join()}`,
      row,
      prepayOnly: true,
      request: () =>
        row === payRow.wechat
          ? postPayment('/client/handleOrder/handleOrderPay', { handleId })
          : payOrder('payhandel', { handleId }),
      sheet: payOrderShow,
      waitForResult: true,
      async paid() {
        unpaid = undefined
        // Past the decision page.
        await leave(0, 2)
      },
    })
  }

  async function cancelPay() {
    if (await confirmCancel({ quiet: true })) payOrderShow.value = false
  }

  return { order, payOrderShow, create, payTransFee, cancelPay }
}
