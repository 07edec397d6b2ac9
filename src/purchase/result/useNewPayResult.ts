import { ref } from 'vue'
import { guanzhu } from '@/foundation/login/loginState'
import { readPaidOrder } from '@/foundation/pay/paidOrder'
import { queryPayResult } from '@/foundation/pay/payments'
import { allParameters } from '@/foundation/request/parameters'
import { store } from '@/foundation/store'
import { pageStack, usePage } from '@/runtime/pages'

export type Outcome = 'success' | 'pending' | 'failed'

const pollLimit = 30_000

/** How the payment of new books or of a group buy has ended: told by the opener, or asked by its `tradeNo`. */
export function useNewPayResult() {
  const page = usePage()
  const { tradeNo, payStatus: told, zaici } = page.query
  // A checkout that shows again must not order a second time.
  store.SET_BORROW_STATUS({ key: 'settlementStatus', status: true })

  /** Missing while it is not known. */
  const payStatus = ref(tradeNo ? undefined : outcomeOf(told))
  /** The poll has ended without a result: the money may have been taken. */
  const unconfirmed = ref(false)
  if (tradeNo)
    void queryPayResult(tradeNo, () => pageStack.includes(page), pollLimit).then((result) => {
      unconfirmed.value = result === 'INITIAL'
      payStatus.value = ({ SUCCESS: 'success', FAIL: 'failed', INITIAL: 'pending' } as const)[result]
    })

  /** Minutes until an unpaid order lapses. */
  const daizf = ref('30')
  void allParameters().then((all) => (daizf.value = all.nbCancelOrderTime || daizf.value))

  /** The reader follows the official account. */
  const guazhu = ref(true)
  void guanzhu().then((follows) => (guazhu.value = follows ?? true))

  return {
    orderId: readPaidOrder().orderId,
    isOrderBelow: zaici === '1',
    payStatus,
    unconfirmed,
    daizf,
    guazhu,
  }
}

function outcomeOf(payStatus = '-1'): Outcome | undefined {
  if (payStatus === '-1') return undefined
  return payStatus === '1' ? 'success' : payStatus === '0' ? 'pending' : 'failed'
}

export type NewPayResult = ReturnType<typeof useNewPayResult>
