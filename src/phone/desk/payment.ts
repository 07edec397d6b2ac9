import { openPanel } from '@/runtime/overlays'
import type { PaymentOrder, PaymentResult } from '../payment'
import PaymentPanel from './paymentPanel.vue'

export const paymentProviders = async (): Promise<'wxpay'[]> => ['wxpay']

/** In place of WeChat: a person says how it ends, and the local server hears it. */
export async function requestPayment({ tradeNo, amount }: PaymentOrder): Promise<PaymentResult> {
  const paid = (await openPanel<boolean>(PaymentPanel, { amount })) === true
  const reply = await fetch('/desk/payment', {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ tradeNo, paid }),
  }).catch(() => undefined)
  if (!paid) return 'cancelled'
  return reply?.ok ? 'paid' : 'failed'
}
