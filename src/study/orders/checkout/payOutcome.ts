// Whether a payment of study orders went through. Only the server's answers count.
import { wait } from '@/foundation/async/wait'
import { getData, success } from '@/foundation/request'
import { studyStatus } from '@/orders/shared/studyOrder'
import { readStudyStatus } from '@/orders/shared/useStudyPayment'

export type PayOutcome = 'success' | 'failed' | 'pending'

interface Paid {
  orderIds: string[]
  tradeNos: string[]
  payType?: string
}

/** Resolves with nothing when it is worth asking again. */
async function checkOrders(orderIds: string[]): Promise<PayOutcome | undefined> {
  const statuses = await Promise.all(orderIds.map(readStudyStatus))
  // An answer without a status is no proof of payment.
  if (!statuses.every(Boolean)) return 'pending'
  if (statuses.includes(studyStatus.closed)) return 'failed'
  return statuses.includes(studyStatus.unpaid) ? undefined : 'success'
}

async function checkWechatPayments(tradeNos: string[]): Promise<PayOutcome | undefined> {
  const replies = await Promise.all(
    tradeNos.map((tradeNo) =>
      getData<{ payStatus?: string }>('/client/wechatPay/queryPayResult', { tradeNo }, 'wutip'),
    ),
  )
  const statuses = replies.map((reply) => success(reply) && String(reply.data?.payStatus).toUpperCase())
  if (statuses.includes('FAIL')) return 'failed'
  return statuses.every((status) => status === 'SUCCESS') ? 'success' : undefined
}

/** Asks a few times, 800 ms apart, for as long as the answer is `wanted`. */
export async function payOutcome(
  { orderIds, tradeNos, payType }: Paid,
  wanted = () => true,
): Promise<PayOutcome> {
  const byWechat = (payType || 'wechat') === 'wechat' && tradeNos.length > 0
  const attempts = byWechat ? 6 : orderIds.length && 4
  for (let attempt = 0; attempt < attempts; attempt++) {
    if (attempt) await wait(800)
    if (!wanted()) break
    const outcome = await (byWechat ? checkWechatPayments(tradeNos) : checkOrders(orderIds))
    if (outcome) return outcome
  }
  return 'pending'
}
