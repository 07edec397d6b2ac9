import type { Ref } from 'vue'
import { hideLoading, hideToast, showLoading, showToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import { useAction } from '../async/useAction'
import { success, type Reply } from '../request'
import { writePaidOrder, type OrderRef } from './paidOrder'
import {
  payMethodOf,
  payRow,
  queryPayResult,
  readPayResult,
  resultPending,
  type PayMethod,
  type PayOrderReply,
} from './payments'
import { pay as payByWechat } from './wechatPay'

/** Whether an order still asks for a payment; "gone" when it was cancelled or has lapsed. */
export type BillState = 'due' | 'paid' | 'gone'

/** What is being paid, and what follows. The callbacks run only while the page is on top. */
export interface Bill {
  /** The same on every page that pays this debt, such as `loan:${orderId}`. */
  key: string
  /** Reads the order after a lost answer; nothing when it can't be read. Left out only where no request tells. */
  state?: () => Promise<BillState | undefined>
  /** Stored as `orderId` and `orderNum`, for a result page that reads them. */
  order?: OrderRef
  /** The sheet's visibility. It stays open when the payment can be tried again, and closes otherwise. */
  sheet?: Ref<boolean>
  /** The sheet stays open after a cancelled WeChat payment too. */
  keepSheet?: boolean
  /** Polls WeChat's result here, under an overlay. Otherwise `paid` must open a result page with the `tradeNo`. */
  waitForResult?: boolean

  /** `tradeNo` is given when the money went through WeChat. */
  paid: (tradeNo?: string) => unknown
  /** The user left WeChat without paying. */
  cancelled?: (tradeNo?: string) => unknown
  /** Nothing was paid, and the user has been told why. */
  refused?: () => unknown
  /** The result query said "FAIL"; by default a toast. */
  failed?: () => unknown
  /** Nobody can tell whether it was paid, and the user has been told so. Never show this as a failure. */
  unknown?: () => unknown
}

/** One attempt to pay a bill. */
export interface Payment extends Bill {
  /** The rows that the pay sheet reported, see `payRow`. */
  row: number
  depositRow?: number
  /** The pay call: `payOrder`, `postPayment` or `postJson`. It must resolve with nothing only for a lost answer. */
  request: (methods: {
    payMethod: PayMethod
    depositPayMethod: PayMethod
  }) => Promise<Reply<PayOrderReply> | undefined>
  /** The text of the overlay during the pay call. */
  title?: string
  /** The WeChat path promises a prepay record, so an answer without data does not mean settled. */
  prepayOnly?: boolean
  /** Runs instead of WeChat when an order that seemed free is answered with a prepay record. */
  notFree?: () => unknown
}

/** Payments whose end isn't known yet, by key. App-wide, because another page may offer the same debt. */
const unconfirmed = new Map<string, { tradeNo?: string; at: number }>()
/** After this long the order has heard from WeChat, and its state alone decides. */
const noticeDelay = 10 * 60_000
const resultLimit = 30_000

const tell = (text: string) => showToast(text, { duration: 2000 })

/** Personal-study paths report a missing answer as a reply of their own. */
const isLost = (reply: Reply | undefined) => !reply || reply.resultCode === 'NETWORK_ERROR'

function isSettled({ row, depositRow, prepayOnly }: Payment, data: PayOrderReply | null | undefined) {
  if (data?.needPay === 'N') return true
  if (data?.prepay_id) return false
  // A balance payment promises only success: its data may be anything.
  if (row !== payRow.wechat && depositRow !== payRow.wechat) return true
  return !prepayOnly && (!data || String(data) === 'null' || !Object.keys(data).length)
}

/**
 * Pays any kind of order, and never twice: taps are ignored during a payment, and after a lost answer or an
 * unconfirmed WeChat payment the server is asked what became of it before another pay call is sent.
 */
export function usePayment() {
  const page = usePage()
  const onTop = () => topPage() === page

  function close({ sheet }: Bill) {
    if (sheet) sheet.value = false
  }

  async function follow(next?: (tradeNo?: string) => unknown, tradeNo?: string) {
    if (onTop()) await next?.(tradeNo)
  }

  function finish(bill: Bill, tradeNo?: string) {
    close(bill)
    return follow(bill.paid, tradeNo)
  }

  function leaveUnknown(bill: Bill) {
    if (onTop()) tell(resultPending)
    return follow(bill.unknown)
  }

  /** False when an earlier attempt has paid the bill or may have; the user has then been led on or told. */
  async function mayPay(bill: Bill): Promise<boolean> {
    const earlier = unconfirmed.get(bill.key)
    if (!earlier) return true
    const tradeNo = Date.now() - earlier.at < noticeDelay ? earlier.tradeNo : undefined
    showLoading('查询结果中')
    const [state, trade] = await Promise.all([bill.state?.(), tradeNo && readPayResult(tradeNo)])
    hideLoading()
    if (bill.state ? state === 'paid' : trade === 'SUCCESS') {
      unconfirmed.delete(bill.key)
      await finish(bill, tradeNo)
      return false
    }
    const inDoubt = tradeNo ? trade !== 'FAIL' : bill.state && !state
    if (inDoubt && state !== 'gone') {
      if (tradeNo) close(bill)
      await leaveUnknown(bill)
      return false
    }
    unconfirmed.delete(bill.key)
    return true
  }

  /** The pay call brought nothing to go on: the order tells whether it was paid. */
  async function askOrder(bill: Bill) {
    if (!bill.state) {
      close(bill)
      return leaveUnknown(bill)
    }
    // Kept even if the order is still due: the server may be working on the lost request.
    unconfirmed.set(bill.key, { at: Date.now() })
    const state = await bill.state()
    if (!state) return leaveUnknown(bill)
    if (state !== 'paid') {
      tell('支付未完成，请重试')
      return follow(bill.refused)
    }
    unconfirmed.delete(bill.key)
    hideToast()
    await finish(bill)
  }

  async function throughWechat(bill: Bill, record: PayOrderReply) {
    const tradeNo = record.tradeNo || undefined
    const outcome = await payByWechat(record)
    if (outcome === 'unavailable') return follow(bill.refused)
    if (outcome === 'cancelled') {
      if (!bill.keepSheet) close(bill)
      return follow(bill.cancelled, tradeNo)
    }
    if (!tradeNo) return askOrder(bill)
    unconfirmed.set(bill.key, { tradeNo, at: Date.now() })
    close(bill)
    if (!bill.waitForResult) return finish(bill, tradeNo)

    const result = await pollResult(tradeNo)
    if (result === 'INITIAL') return leaveUnknown(bill)
    unconfirmed.delete(bill.key)
    if (result === 'SUCCESS') await finish(bill, tradeNo)
    else await follow(bill.failed ?? (() => tell('支付失败')))
  }

  async function pollResult(tradeNo: string) {
    // A lost query hides the overlay, so each round shows it again.
    const waiting = () => {
      if (onTop()) showLoading('查询结果中')
      return onTop()
    }
    const result = await queryPayResult(tradeNo, waiting, resultLimit)
    hideLoading()
    return result
  }

  const pay = useAction(async (payment: Payment) => {
    const { order, row, depositRow = payRow.none, request, title = '订单支付中', notFree } = payment
    if (order) writePaidOrder(order.orderId, order.orderNum)
    if (!(await mayPay(payment))) return

    showLoading(title)
    const reply = await request({ payMethod: payMethodOf(row), depositPayMethod: payMethodOf(depositRow) })
    hideLoading()
    if (isLost(reply)) return askOrder(payment)
    if (!success(reply)) return follow(payment.refused)
    if (isSettled(payment, reply.data)) return finish(payment)
    if (!reply.data?.prepay_id) return askOrder(payment)
    await (notFree ? follow(notFree) : throughWechat(payment, reply.data))
  })

  return { pay, paying: pay.busy, mayPay }
}
