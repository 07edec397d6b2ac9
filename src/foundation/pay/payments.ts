import { paymentProviders, requestPayment } from '@/phone/payment'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { getData, post, postJson, success, type Reply } from '../request'
import { settings } from '../settings'

/** 1 WeChat, 2 balance; a pay sheet's rows are 0 balance, 1 WeChat, so it sends 2 minus the row. */
export type PayMethod = 1 | 2 | 3

/** Either settled (`needPay` "N", or nothing at all) or the record with which WeChat takes the payment. */
export interface PayOrderReply {
  needPay?: 'N' | 'Y'
  tradeNo?: string
  nonceStr?: string
  prepay_id?: string
  timeStamp?: string
  sign?: string
}

export interface PayFields {
  id?: string
  orderId?: string
  /** How many orders were made together; from two on `orderId` is the id of their group. */
  orderNum?: number | string
  payMethod?: PayMethod
  depositPayMethod?: PayMethod
  shareBeanFlag?: unknown
  shareId?: string
  handleId?: string
  time?: string | number
  [field: string]: unknown
}

type PayFieldsRule = (fields: PayFields) => object
interface PayCall {
  path: string
  form?: true
  fields: PayFieldsRule
}

/** True and false in all the forms in which pages hand them on; nothing for anything else. */
function shareBeanFlag(value: unknown): boolean | undefined {
  if (value === true || value === 'true' || value === 1) return true
  if (value === false || value === 'false' || value === 0) return false
  return undefined
}

const orderOrGroup = ({ orderId, orderNum }: PayFields) =>
  Number(orderNum) >= 2 ? { orderGroupId: orderId } : { orderId }
const ownOrder: PayFieldsRule = ({ orderId, id, payMethod }) => ({ orderId: orderId || id, payMethod })
const orderOnly: PayFieldsRule = ({ orderId, payMethod }) => ({ orderId, payMethod })
const usedCopies: PayFieldsRule = (fields) => ({
  payMethod: fields.payMethod,
  depositPayMethod: '2',
  ...orderOrGroup(fields),
})

/** How each kind of order is paid. */
const payCalls = {
  /** Loan orders, one or a group. */
  payremaining: {
    path: '/client/orderLoan/payOrder',
    fields: (fields) => ({
      payMethod: fields.payMethod,
      depositPayMethod: fields.depositPayMethod,
      shareBeanFlag: shareBeanFlag(fields.shareBeanFlag),
      ...orderOrGroup(fields),
    }),
  },
  /** Purchases of used copies. */
  payremainingSecond: { path: '/client/orderSecond/payOrder', fields: usedCopies },
  /** Buying copies that are on loan to the user. */
  payremainingBuyBookSecond: {
    path: '/client/orderSecond/orderLoanSecondBuyPay',
    form: true,
    fields: usedCopies,
  },
  /** New books. */
  payremainingNew: { path: '/client/orderNew/payOrder', fields: ownOrder },
  /** Tips. */
  payremainingReward: { path: '/client/orderReward/payOrder', fields: ownOrder },
  /** Reading cards. */
  payremainingCheck: { path: '/client/orderCard/payOrder', fields: ownOrder },
  /** Coupon packages. */
  paycouponGroup: { path: '/client/couponGroup/pay', fields: ({ id, payMethod }) => ({ id, payMethod }) },
  /** Memberships. */
  paymemberVip: {
    path: '/client/orderVip/pay',
    fields: ({ orderId, payMethod }) => ({ id: orderId, payMethod }),
  },
  /** Returning an in-store loan. */
  payreturnOrder: { path: '/client/orderStoreLoan/returnPayOrder', fields: orderOnly },
  /** Paid attachments of notes. */
  payNote: { path: '/client/orderNote/payOrder', fields: orderOnly },
  /** A loan order's penalty, from the balance. */
  paypenalty: {
    path: '/client/orderLoan/penaltyRemainingPay',
    form: true,
    fields: ({ orderId }) => ({ orderId }),
  },
  /** A renewal, from the balance. */
  payrenew: {
    path: '/client/orderLoan/renewByRemainingPay',
    form: true,
    fields: ({ orderId, time, shareBeanFlag: beans }) => ({
      orderId,
      time: time || undefined,
      shareBeanFlag: shareBeanFlag(beans),
    }),
  },
  /** An overdue fee found at a return, from the balance. */
  paybujiao: {
    path: '/client/orderLoan/returnOverdueRemainingPay',
    form: true,
    fields: ({ orderId, shareBeanFlag: beans }) => ({ orderId, shareBeanFlag: shareBeanFlag(beans) }),
  },
  /** A return by courier, from the balance; the fields are the whole return request. */
  payyuqi: {
    path: '/client/orderLoan/returnOrderRemainingPay',
    form: true,
    fields: (fields) => ({
      ...fields,
      shareBeanFlag: shareBeanFlag(fields.shareBeanFlag) ?? fields.shareBeanFlag,
    }),
  },
  /** Sending rejected shared copies back, from the balance. */
  payhandel: { path: '/client/handleOrder/handleOrderRemainingPay', form: true, fields: (fields) => fields },
} satisfies Record<string, PayCall>

export type PayKind = keyof typeof payCalls | 'paybalance'

/** Sends the pay request of one kind of order. Failures have been shown when it resolves. */
export function payOrder(kind: PayKind, fields: PayFields): Promise<Reply<PayOrderReply | null> | undefined> {
  if (kind === 'paybalance') {
    // The freight of a share order travels in the path.
    const { shareId = '', payMethod = '' } = fields
    const query = `shareId=${encodeURIComponent(shareId)}&payMethod=${payMethod}`
    return post(`/client//bookShare/bookShareRemainingPay?${query}`)
  }
  const call: PayCall = payCalls[kind]
  return call.form ? post(call.path, call.fields(fields)) : postJson(call.path, call.fields(fields))
}

export const isSettled = (reply: PayOrderReply | null | undefined) =>
  !reply || reply.needPay === 'N' || !Object.keys(reply).length

/** Hands the record to the WeChat payment service; true when it reports the payment. */
export async function pay(record: PayOrderReply): Promise<boolean> {
  const providers = await paymentProviders()
  if (!providers.includes('wxpay')) {
    hideLoading()
    showToast('当前设备暂不支持微信支付', { duration: 2000 })
    return false
  }
  // What takes the payment stands in front now; an overlay would lie over it.
  hideLoading()
  const result = await requestPayment({
    appid: settings.wechatAppId,
    partnerid: settings.wechatMerchantId,
    package: 'Sign=WXPay',
    noncestr: record.nonceStr ?? '',
    prepayid: record.prepay_id ?? '',
    timestamp: record.timeStamp ?? '',
    sign: record.sign ?? '',
    tradeNo: record.tradeNo,
  })
  if (result === 'paid') return true
  showToast('您已取消支付', { duration: 2000 })
  return false
}

export type PayResult = 'SUCCESS' | 'FAIL' | 'INITIAL'
type Trade = { payStatus?: PayResult }

export const resultPending = '支付结果确认中，请稍后在订单中查看'

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/**
 * Asks how a payment ended until the server knows, for a minute at most. "INITIAL" means that it is still open:
 * the order, not this page, will tell. `wanted` ends the asking when the page that waits has gone.
 */
export async function queryPayResult(
  tradeNo: string,
  wanted: () => boolean = () => true,
): Promise<PayResult> {
  const end = Date.now() + 60_000
  while (wanted() && Date.now() < end) {
    await wait(500)
    const reply = await getData<Trade | null>('/client/wechatPay/queryPayResult', { tradeNo }, 'wutip')
    const status = reply?.data?.payStatus
    // Who says nothing of the payment won't do so later either.
    if (reply && status !== 'INITIAL') return status ?? 'INITIAL'
  }
  return 'INITIAL'
}

export interface Payment {
  /** `settled`: paid at once; `paid`: WeChat took it; `tradeNo` then asks for the result. */
  outcome: 'settled' | 'paid' | 'cancelled' | 'refused'
  tradeNo?: string
  reply?: Reply<PayOrderReply | null>
}

/**
 * One payment from the tap to its outcome: overlay, pay request, WeChat. "refused" means that the server said no
 * and the user has been told; "cancelled" that the order stands unpaid.
 */
export async function runPayment(
  request: () => Promise<Reply<PayOrderReply | null> | undefined>,
  title = '订单支付中',
): Promise<Payment> {
  showLoading(title)
  const reply = await request()
  if (!success(reply)) {
    hideLoading()
    return { outcome: 'refused', reply }
  }
  if (isSettled(reply.data)) {
    hideLoading()
    return { outcome: 'settled', reply }
  }
  const paid = await pay(reply.data!)
  hideLoading()
  return { outcome: paid ? 'paid' : 'cancelled', tradeNo: reply.data!.tradeNo, reply }
}
