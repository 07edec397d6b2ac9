import { numadd, type Amount } from '@/foundation/money'
import type { Bill } from '@/foundation/pay/usePayment'
import { getData, success, type Flag } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import type { Invoice } from '../invoices/invoice'

/** An order of reading cards. */
export interface OrderCard {
  id: string
  /** See `cardOrderStatus`. */
  status?: Code
  /** 1 electronic, 2 physical */
  cardType?: Code
  /** How many cards. */
  amount?: Amount
  imageId?: string | null
  cardFee?: Amount
  transFee?: Amount
  /** 2: the freight is waived. */
  transFeeType?: Code
  /** That of the last pay call: 1 WeChat, 2 balance, 3 bank transfer. */
  payMethod?: Code
  /** 1 an invoice was asked for, 2 none */
  invoiceType?: Code
  address?: string | null
  addressPerson?: string | null
  addressPhone?: string | null
}

export interface OrderCardItem {
  imageId?: string | null
  seriesName?: string | null
  cardType?: Code
  parValue?: Amount
  /** The price of one card. */
  cardItemFee?: Amount
  amount?: Amount
}

export const cardOrderStatus = { unpaid: 1, picking: 2, finished: 6, cancelled: 7 } as const

export const byTransfer = 3
export const payMethodNames = ['微信支付', '余额支付', '对公转账']

export const isIn = ({ status }: Pick<OrderCard, 'status'>, name: keyof typeof cardOrderStatus) =>
  Number(status) === cardOrderStatus[name]
export const isTransfer = ({ payMethod }: OrderCard) => Number(payMethod) === byTransfer
export const isFreightWaived = ({ transFeeType }: OrderCard) => Number(transFeeType) === 2

export const hasInvoice = (order?: OrderCard) => Number(order?.invoiceType) === 1
export const hasNoInvoice = ({ invoiceType }: OrderCard) => Number(invoiceType) === 2

export const canPay = (order: OrderCard) => isIn(order, 'unpaid') && !isTransfer(order)
export const canCancel = (order: OrderCard) => isIn(order, 'unpaid') || isIn(order, 'picking')

export function totalPayOf(order: OrderCard) {
  if (order.cardFee == null) return undefined
  return numadd(order.cardFee, isFreightWaived(order) ? 0 : (order.transFee ?? 0))
}

export async function readOrderCard(orderId?: string, flag?: Flag) {
  const reply = await getData<OrderCard>('/client/orderCard/detail', { orderId }, flag)
  return (success(reply) && reply.data) || undefined
}

export const readInvoice = async (orderId?: string) =>
  (await getData<Invoice>('/client/invoice/detail', { orderId })).data ?? undefined

/** What every page that pays a card order knows about its debt. */
export const billOf = (orderId: string): Pick<Bill, 'key' | 'order' | 'state'> => ({
  key: `orderCard:${orderId}`,
  order: { orderId },
  async state() {
    const order = await readOrderCard(orderId, 'wutip')
    if (!order || !Number(order.status)) return undefined
    return isIn(order, 'unpaid') ? 'due' : isIn(order, 'cancelled') ? 'gone' : 'paid'
  },
})
