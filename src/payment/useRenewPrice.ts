import { computed, ref } from 'vue'
import { post, success } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'
import type { FeeCalculateDetail } from './feeCalculateDetail'
import type { PayMethodChoice } from './usePayMethod'
import { usePrice } from './usePrice'

export interface RenewFields {
  orderId: string
  /** Days. */
  time: string | number
  shareBeanFlag?: boolean
  checkMaxDay?: false
}

/** The price of further days for a loan, and the balance that may pay it. */
export function useRenewPrice(pay: PayMethodChoice, fields: () => RenewFields) {
  const renewMoney = ref<FeeCalculateDetail>()
  const { ask, asking } = usePrice()

  /** True when there is a price for what was asked; a refusal has been shown. */
  async function getTotal(): Promise<boolean | undefined> {
    const price = post<FeeCalculateDetail>('/client/orderLoan/renewFeeCalculate', fields(), true)
    const [reply] = (await ask(Promise.all([price, pay.read()]))) ?? []
    if (!reply) return
    const priced = success(reply)
    if (priced) renewMoney.value = reply.data
    else showToast(reply.resultDes ?? '', { duration: 2000 })
    return priced
  }

  return { renewMoney, getTotal, asking: computed(() => asking.value || !renewMoney.value) }
}
