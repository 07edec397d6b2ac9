import { reactive, ref, shallowRef } from 'vue'
import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import { fixed, orZero, type Amount } from '@/foundation/money'
import { payRow, type PayOrderReply } from '@/foundation/pay/payments'
import { usePayment, type Bill, type BillState } from '@/foundation/pay/usePayment'
import { type UserFinance } from '@/foundation/records/finance'
import { encodeFields, getData, postJson, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'
import { studyStatus, type StudyOrder } from './studyOrder'
import type { PaySheetContent } from './studyPaySheet.vue'

interface StudyBill {
  id: string
  paidAmount: Amount
  productAmount: Amount
}

const path = '/client/personalBookstore/order'

/** See `studyStatus`; nothing when it can't be read. */
export async function readStudyStatus(orderId: string) {
  const reply = await getData<StudyOrder & { order?: StudyOrder }>(`${path}/detail`, { orderId }, 'wutip')
  return (success(reply) && (reply.data?.order ?? reply.data)?.status) || undefined
}

/** Whether an order still asks for its payment, for `usePayment`. */
export async function studyBillState(orderId: string): Promise<BillState | undefined> {
  const status = await readStudyStatus(orderId)
  if (!status) return undefined
  if (status === studyStatus.closed) return 'gone'
  return status === studyStatus.unpaid ? 'due' : 'paid'
}

/** A pay call of the studies: all stands in the query, and WeChat's also names the payer and the region. */
export function postStudyPayment(call: string, fields: object, byBalance: boolean) {
  const wechat = { payWechatId: store.payWechatId ?? '', regionId: getStorage('cityName')?.id }
  const query = encodeFields({ ...fields, ...(!byBalance && wechat) })
  return postJson<PayOrderReply>(`${call}?${query}`, {}, 'organizeNo')
}

export const payStudyOrder = (orderId: string, byBalance: boolean) =>
  postStudyPayment(`${path}/${byBalance ? 'balancePay' : 'pay'}`, { orderId }, byBalance)

/** What can be spent in a study, which donations can't; nothing when it can't be read. */
export async function readStudyBalance() {
  const reply = await getData<UserFinance>('/client/userFinance/query', {}, 'wutip')
  return success(reply) ? fixed(orZero(reply.data?.remaining)) : undefined
}

/** What a pay sheet shows, and how that is paid. */
export interface StudyDebt extends Pick<Bill, 'key' | 'state' | 'waitForResult'> {
  shown: PaySheetContent
  request: (byBalance: boolean) => ReturnType<typeof postStudyPayment>
  paid: (byBalance: boolean, tradeNo?: string) => unknown
}

/** Reads the balance, opens the sheet on the way that can pay, and pays; draw it with `studyOrderPay.vue`. */
export function useStudyDebt<Given>(debtOf: (given: Given) => StudyDebt) {
  const { pay, paying } = usePayment()
  const visible = ref(false)
  const debt = shallowRef<StudyDebt>()
  const method = ref<'balance' | 'wechat'>('wechat')
  const balance = ref('0.00')
  const isEnough = () => Number(balance.value) >= orZero(debt.value?.shown.amount)

  const open = useAction(async (given: Given) => {
    balance.value = (await underway(readStudyBalance())) ?? balance.value
    debt.value = debtOf(given)
    method.value = isEnough() ? 'balance' : 'wechat'
    visible.value = true
  })

  function confirm() {
    const { key, state, waitForResult, request, paid } = debt.value!
    const byBalance = method.value === 'balance' && isEnough()
    return pay({
      key,
      row: byBalance ? payRow.balance : payRow.wechat,
      sheet: visible,
      keepSheet: true,
      prepayOnly: true,
      waitForResult,
      request: () => request(byBalance),
      state,
      paid: (tradeNo) => paid(byBalance && !tradeNo, tradeNo),
    })
  }

  const close = () => void (visible.value = false)
  const choose = (chosen: typeof method.value) => void (method.value = chosen)

  return reactive({ visible, debt, method, balance, paying, open, close, choose, confirm })
}

export type StudyPayment = Omit<ReturnType<typeof useStudyDebt>, 'open'>

/** Pays an order in a personal study. Where `paid` opens no result page, the payment has to `waitForResult`. */
export const useStudyPayment = (
  paid: StudyDebt['paid'],
  { waitForResult }: Pick<Bill, 'waitForResult'> = {},
) =>
  useStudyDebt(({ id, paidAmount, productAmount }: StudyBill) => ({
    key: `studyOrder:${id}`,
    shown: { amount: paidAmount, label: '商品金额', labelAmount: productAmount, short: 'hidden' },
    request: (byBalance) => payStudyOrder(id, byBalance),
    state: () => studyBillState(id),
    waitForResult,
    paid,
  }))
