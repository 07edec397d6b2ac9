import type { PaymentOrder, PaymentResult } from '../payment'
import { askWechat, isCancel, isWechatInstalled, NoAnswer } from './wechat'

export const paymentProviders = async (): Promise<'wxpay'[]> => ((await isWechatInstalled()) ? ['wxpay'] : [])

export async function requestPayment(order: PaymentOrder): Promise<PaymentResult> {
  try {
    await askWechat((wechat) =>
      wechat.sendPaymentRequest({
        partnerId: order.partnerid,
        prepayId: order.prepayid,
        nonceStr: order.noncestr,
        timeStamp: order.timestamp,
        package: order.package,
        sign: order.sign,
      }),
    )
    return 'paid'
  } catch (error) {
    if (error instanceof NoAnswer) return 'unknown'
    return isCancel(error) ? 'cancelled' : 'failed'
  }
}
