import { useLeaving } from '@/foundation/navigation/useLeaving'
import { payRow, type PayOrderReply } from '@/foundation/pay/payments'
import { usePayment, type Bill } from '@/foundation/pay/usePayment'
import { inPassing, success, type Reply } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'

interface TopUp extends Required<Pick<Bill, 'purchase' | 'place'>> {
  request: () => Promise<Reply<PayOrderReply>>
  title?: string
  successText: string
  reload: () => unknown
}

const notStarted = { resultCode: 'NOT_STARTED' }

/** Pays money into an account through WeChat, and goes back when it has arrived. */
export function useTopUp() {
  const leave = useLeaving()
  const { pay, paying } = usePayment()

  const topUp = ({ request, successText, reload, ...named }: TopUp) =>
    pay({
      ...named,
      key: `topUp:${Date.now()}`,
      earlierPaid: reload,
      row: payRow.wechat,
      waitForResult: true,
      pollsOn: true,
      // The call only opens a trade: without its prepay record no money can have left.
      async request() {
        const reply = await request()
        return success(reply) && reply.data?.tradeNo ? reply : notStarted
      },
      failed: () => showToast('充值失败'),
      async paid() {
        void inPassing(async () => reload())
        showToast(successText, { icon: 'success', duration: 1000, mask: true })
        await leave(1000)
      },
    })

  return { topUp, paying }
}
