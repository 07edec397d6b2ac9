import { computed, reactive, ref, shallowRef } from 'vue'
import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import { fixed, type Amount } from '@/foundation/money'
import { payRow, type PayOrderReply } from '@/foundation/pay/payments'
import { usePayment, type BillState } from '@/foundation/pay/usePayment'
import { orZero, type UserFinance } from '@/foundation/records/finance'
import { encodeFields, getData, postJson, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import type { StudyOrder } from './studyOrder'

export interface StudyBill {
  id: string
  paidAmount: Amount
  productAmount: Amount
}

const path = '/client/personalBookstore/order'

async function readState(orderId: string): Promise<BillState | undefined> {
  const reply = await getData<StudyOrder & { order?: StudyOrder }>(`${path}/detail`, { orderId }, 'wutip')
  const status = (reply?.data?.order ?? reply?.data)?.status
  if (!status) return undefined
  return status === 'P0' ? 'due' : status === 'P7' ? 'gone' : 'paid'
}

function payCall(orderId: string, byBalance: boolean) {
  const wechat = { payWechatId: store.payWechatId ?? '', regionId: getStorage('cityName')?.id }
  const call = byBalance
    ? `balancePay?${encodeFields({ orderId })}`
    : `pay?${encodeFields({ orderId, ...wechat })}`
  return postJson<PayOrderReply>(`${path}/${call}`, {}, 'organizeNo')
}

/** Pays an order in a personal study; draw it with `studyPaySheet.vue`. */
export function useStudyPayment(reload: () => unknown) {
  const { pay } = usePayment()
  const studyPaymentVisible = ref(false)
  const studyPayItem = shallowRef<StudyBill>()
  const studyPayType = ref<'balance' | 'wechat'>('wechat')
  /** Donations can't be spent in a study. */
  const balance = ref('0.00')
  const isEnough = computed(() => Number(balance.value) >= orZero(studyPayItem.value?.paidAmount))

  const open = useAction(async (bill: StudyBill) => {
    const reply = await underway(getData<UserFinance>('/client/userFinance/query', {}, 'wutip'))
    if (success(reply)) balance.value = fixed(orZero(reply.data?.remaining))
    studyPayItem.value = bill
    studyPayType.value = isEnough.value ? 'balance' : 'wechat'
    studyPaymentVisible.value = true
  })

  function confirmStudyPayment() {
    const { id } = studyPayItem.value!
    const byBalance = studyPayType.value === 'balance' && isEnough.value
    return pay({
      key: `studyOrder:${id}`,
      row: byBalance ? payRow.balance : payRow.wechat,
      sheet: studyPaymentVisible,
      keepSheet: true,
      prepayOnly: true,
      request: () => payCall(id, byBalance),
      state: () => readState(id),
      paid() {
        showToast('支付成功', { icon: 'success' })
        void reload()
      },
    })
  }

  return reactive({
    open,
    close: () => void (studyPaymentVisible.value = false),
    choose: (type: 'balance' | 'wechat') => void (studyPayType.value = type),
    confirmStudyPayment,
    studyPaymentVisible,
    studyPayItem,
    studyPayType,
    balance,
    isEnough,
  })
}

export type StudyPayment = ReturnType<typeof useStudyPayment>
