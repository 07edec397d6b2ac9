import { openPanel } from '@/runtime/overlays'
import type { PaymentOrder, PaymentResult } from '../payment'
import PaymentPanel from './paymentPanel.vue'

export interface Trade {
  subject: string
  /** In yuan. */
  amount: number
}

export const paymentProviders = async (): Promise<'wxpay'[]> => ['wxpay']

/** In place of WeChat: a person says how it ends, and the local server hears it. */
export async function requestPayment({ tradeNo = '' }: PaymentOrder): Promise<PaymentResult> {
  const trade = await ask<Trade>(`?tradeNo=${encodeURIComponent(tradeNo)}`)
  if (!trade) return 'failed'
  const paid = (await openPanel<boolean>(PaymentPanel, { trade })) === true
  const status = await ask<string>('', { tradeNo, paid })
  if (!paid) return 'cancelled'
  return status === 'SUCCESS' ? 'paid' : 'failed'
}

async function ask<T>(query: string, body?: object): Promise<T | undefined> {
  try {
    const reply = await fetch(`/desk/payment${query}`, {
      method: body ? 'POST' : 'GET',
      headers: { 'content-type': 'application/json' },
      body: body && JSON.stringify(body),
    })
    return ((await reply.json()) as { data?: T }).data
  } catch {
    return undefined
  }
}
