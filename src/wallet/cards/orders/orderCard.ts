import { numadd, type Amount } from '@/foundation/money'
import type { Bill } from '@/foundation/pay/usePayment'
import { getData, success, type Flag } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import type { Invoice } from '../invoices/invoice'
import { isFreightWaived, isIn, isTransfer } from './cardOrderCodes'

export * from './cardOrderCodes'

/** An order of reading cards. */
export interface OrderCard {
  id: string
  /** See `cardOrderStatus`. */
  status?: Code
  /** See `cardTypes`. */
  cardType?: Code
  /** How many cards. */
  amount?: Amount
  imageId?: string | null
  cardFee?: Amount
  transFee?: Amount
  /** See `chargeTypes`. */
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

export const payMethodNames = ['微信支付', '余额支付', '对公转账']

export const hasInvoice = (order?: OrderCard) => Number(order?.invoiceType) === 1
export const hasNoInvoice = ({ invoiceType }: OrderCard) => Number(invoiceType) === 2

export const canPay = (order: OrderCard) => isIn(order, 'unpaid') && !isTransfer(order)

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
