import { paymentProviders, requestPayment } from '@/phone/payment'
import { showToast } from '@/runtime/overlays'
import { settings } from '../settings'
import type { PayOrderReply } from './payments'

/** Hands a prepay record to the WeChat payment service. "cancelled" and "unavailable" have been toasted. */
export async function pay(record: PayOrderReply): Promise<'paid' | 'unknown' | 'cancelled' | 'unavailable'> {
  const providers = await paymentProviders()
  if (!providers.includes('wxpay')) {
    showToast('当前设备暂不支持微信支付', { duration: 2000 })
    return 'unavailable'
  }
  const result = await requestPayment({
    appid: settings.wechatAppId,
    partnerid: settings.wechatMerchantId,
    package: 'Sign=WXPay',
    noncestr: record.nonceStr ?? '',
    prepayid: record.prepay_id ?? '',
    timestamp: String(record.timeStamp ?? ''),
    sign: record.sign ?? '',
    tradeNo: record.tradeNo,
  })
  if (result === 'paid' || result === 'unknown') return result
  showToast('您已取消支付', { duration: 2000 })
  return 'cancelled'
}
