import { ref, shallowRef } from 'vue'
import type { Amount } from '@/foundation/money'
import { confirmCancel } from '@/foundation/pay/confirmCancel'
import { payOrder, payRow, postPayment } from '@/foundation/pay/payments'
import { usePayment } from '@/foundation/pay/usePayment'
import { removeStorage } from '@/phone/storage'

/** A ship-back order until its freight is paid. No request reads it, so the phone keeps what paying it takes. */
export interface UnpaidShipBack {
  handleId: string
  transFee: Amount
  /** The books, which name the debt: another address makes another order for it. */
  itemIds: string
  /** The fields that made the order. The server may refuse the same decisions a second time. */
  request: string
}

/** Pays the freight of a ship-back order. The page places `shipBackSheet.vue`. */
export function useShipBackPayment(paid: () => unknown) {
  const { pay } = usePayment()
  const payOrderShow = ref(false)
  const order = shallowRef<UnpaidShipBack>()

  function openFreight(unpaid: UnpaidShipBack) {
    order.value = unpaid
    payOrderShow.value = true
  }

  function payTransFee(row: number) {
    const { handleId, itemIds } = order.value!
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
        removeStorage('unpaidShipBack')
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
