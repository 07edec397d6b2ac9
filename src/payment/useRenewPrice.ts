import { computed, ref } from 'vue'
import { post } from '@/foundation/request'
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

  /** Whether there is a price for what was asked, a failure having been shown; nothing once more has been asked. */
  async function getTotal(): Promise<boolean | undefined> {
    const price = post<FeeCalculateDetail>('/client/orderLoan/renewFeeCalculate', fields(), true)
    const answers = await ask(Promise.all([price, pay.read()]))
    if (!answers) return
    const [reply] = answers
    const priced = reply?.resultCode === '000000'
    if (priced) renewMoney.value = reply.data
    else showToast(reply?.resultDes ?? '', { duration: 2000 })
    return priced
  }

  return { renewMoney, getTotal, asking: computed(() => asking.value || !renewMoney.value) }
}
