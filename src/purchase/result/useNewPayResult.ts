import { ref } from 'vue'
import { guanzhu } from '@/foundation/login/loginState'
import { goBackTwo } from '@/foundation/navigation/back'
import { readPaidOrder } from '@/foundation/pay/paidOrder'
import { allParameters } from '@/foundation/request/parameters'
import { store } from '@/foundation/store'
import type { ResultStep } from '@/payment/resultFrame.vue'
import { usePayStatus } from '@/payment/usePayStatus'
import { backPage, replacePage, usePage, type PageAddress } from '@/runtime/pages'

interface Wording {
  /** The words of the paid view, and its buttons besides "完成". */
  heading: string
  text: string
  steps?: () => ResultStep[]
  /** The order's own page, and the list in which it can be paid. */
  detail: PageAddress
  list: PageAddress
}

/** How the payment of new books or of a group buy has ended, and the ways on from there. */
export function useNewPayResult({ heading, text, steps, detail, list }: Wording) {
  const { tradeNo, payStatus = '-1', zaici } = usePage().query
  const { orderId } = readPaidOrder()
  // A checkout that shows again must not order a second time.
  store.SET_BORROW_STATUS({ key: 'settlementStatus', status: true })

  /** Minutes until an unpaid order lapses. */
  const daizf = ref('30')
  void allParameters().then((all) => (daizf.value = all.nbCancelOrderTime || daizf.value))

  /** The reader follows the official account. */
  const guazhu = ref(true)
  void guanzhu().then((follows) => (guazhu.value = follows ?? true))

  const isOrderBelow = zaici === '1'
  const back = { name: '返回', go: goBackTwo }
  const done = {
    name: '完成',
    go: async () => (isOrderBelow && (await backPage())) || replacePage(detail, { id: orderId }),
  }

  const status = usePayStatus(
    { tradeNo, payStatus: ['-1', '0', '1'].includes(payStatus) ? payStatus : 2 },
    () => ({
      success: { heading, text, steps: [done, ...(steps?.() ?? [])] },
      pending: {
        heading: '待支付',
        text: `请您尽快完成支付，若未支付订单将于${daizf.value}分钟后自动取消，请知晓。`,
        steps: [back, { name: '继续支付', go: () => replacePage(list) }],
      },
      failed: {
        heading: '购买失败',
        text: '因未知原因导致购买失败，请您重试或联系客服获取帮助',
        steps: [back, { name: '重试', go: goBackTwo }],
      },
    }),
    [back],
    { undecided: 'pending' },
  )

  return { ...status, orderId, guazhu, isPolled: !!tradeNo }
}

export type NewPayResult = ReturnType<typeof useNewPayResult>
