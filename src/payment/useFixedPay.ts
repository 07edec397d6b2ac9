import { watch } from 'vue'
import type { Amount } from '@/foundation/money'
import { usePayMethod } from './usePayMethod'

/** A sheet that pays an amount fixed by the server: each opening reads the balance and chooses anew. */
export function useFixedPay(visible: () => boolean, amount: () => Amount) {
  const pay = usePayMethod({ fee: amount })
  watch(
    visible,
    (opening) => {
      if (!opening) return
      pay.forget()
      void pay.read()
    },
    { immediate: true },
  )
  return pay
}
