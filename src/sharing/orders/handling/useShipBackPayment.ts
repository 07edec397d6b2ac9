import { ref, shallowRef } from 'vue'
import { confirmCancel } from '@/foundation/pay/confirmCancel'
import { payOrder, payRow, postPayment } from '@/foundation/pay/payments'
import { usePayment } from '@/foundation/pay/usePayment'
import { dropPaid, type KnownShipBack } from './unpaidShipBacks'

/** Pays the freight of a ship-back order. The page places `shipBackSheet.vue`. */
export function useShipBackPayment(paid: () => unknown) {
  const { pay } = usePayment()
  const payOrderShow = ref(false)
  const order = shallowRef<KnownShipBack>()

  function openFreight(unpaid: KnownShipBack) {
    order.value = unpaid
    payOrderShow.value = true
  }

  function payTransFee(row: number) {
    const due = order.value!
    const { handleId, itemIds } = due
    return pay({
      key: `shipBack:${itemIds}`,
      row,
      prepayOnly: true,
      request: () =>
        row === payRow.wechat
          ? postPayment('/client/handleOrder/handleOrderPay', { handleId })
          : payOrder('payhandel', { handleId }),
      sheet: payOrderShow,
      waitForResult: true,
      async paid() {
        dropPaid(due)
        await paid()
      },
    })
  }

  async function cancelPay() {
    if (await confirmCancel({ quiet: true })) payOrderShow.value = false
  }

  return { order, payOrderShow, openFreight, payTransFee, cancelPay }
}

export type ShipBackPayment = ReturnType<typeof useShipBackPayment>
