import type { BillState } from '@/foundation/pay/usePayment'
import { isStudyOrderIn } from '@/orders/shared/studyOrder'
import { postStudyPayment, type StudyDebt } from '@/orders/shared/useStudyPayment'
import { hasSellerFreightDue, isFreightPrepaid, orderPath, readOrderDetail } from '../record/studyOrder'

export interface FreightBill {
  /** The prepayment of a pick-up, or else the difference after the weighing. */
  prepay: boolean
  amount: number
  paid: (tradeNo?: string) => unknown
}

const prepayment = {
  label: '预付运费',
  note: '先付预估运费，实际费用确认后多退少补',
  btnText: '支付并提交取件',
}
const difference = { label: '运费补差', note: '实际运费高于已付运费，需补付差额' }

async function readState(orderId: string, prepay: boolean): Promise<BillState | undefined> {
  const order = (await readOrderDetail(orderId))?.order
  if (!order?.status) return
  if (!prepay) return hasSellerFreightDue(order) ? 'due' : 'paid'
  return isFreightPrepaid(order) ? 'paid' : isStudyOrderIn(order, 'paid') ? 'due' : 'gone'
}

export const freightKey = (orderId: string, prepay: boolean) => `studyFreight:${orderId}:${prepay}`

/** The freight that the seller pays for an order. */
export const freightDebt = (orderId: string, { prepay, amount, paid }: FreightBill): StudyDebt => ({
  key: freightKey(orderId, prepay),
  shown: { title: '支付运费', amount, short: 'explained', ...(prepay ? prepayment : difference) },
  request(byBalance) {
    const call = `${orderPath}/freight/${byBalance ? 'balancePay' : 'wechatPay'}`
    return postStudyPayment(call, { orderId, prepay }, byBalance)
  },
  state: () => readState(orderId, prepay),
  // After a prepayment the order itself is waited for.
  waitForResult: !prepay,
  paid: (_, tradeNo) => paid(tradeNo),
})
