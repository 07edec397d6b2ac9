import { computed, reactive, ref, watch } from 'vue'
import { fixed, formatPoints } from '@/foundation/money'
import {
  appliedShareBeans,
  calcShareBeanMaxUsable,
  cashPart,
  shareBeanShortfall,
  syncShareBeanBalanceFromDetail,
  yuanOf,
} from '@/payment/feeCalculateDetail'
import { fetchUserShareBean } from '@/payment/usePayMethod'
import { showToast } from '@/runtime/overlays'
import type { Checkout } from './useCheckout'

export const conflictText = '享豆与阅读券、阅读卡不能同时使用'
const notUsable = '当前订单不可使用享豆抵扣'

/** The choice of paying the loan fee with share beans: whole or not at all, and never beside coupon or cards. */
export function useShareBeans(checkout: Checkout, getFeeCalculate: () => unknown) {
  const account = reactive({ shareBean: 0 })
  const deductShareBeanSheetVisible = ref(false)
  /** What is chosen in the open sheet. */
  const deductShareBeanDraftMode = ref<'none' | 'max'>('none')
  const deductShareBeanHasConfirmed = ref(false)
  /** What beans pay once they are chosen: as it is here until the server has counted them, then as it says. */
  const chosen = ref({ beans: 0, yuan: 0 })

  const detail = computed(() => checkout.feeCalculateDetail ?? {})
  const isUsed = computed(() => checkout.deductShareBeanUseMode === 'max')
  const conflict = computed(() => !!checkout.selectquan || !!checkout.selectka)
  const usable = computed(() => {
    const beans = calcShareBeanMaxUsable(account.shareBean, cashPart(detail.value, 'borrow', false))
    return { beans, yuan: yuanOf(beans) }
  })
  const shortfall = computed(() =>
    shareBeanShortfall(account.shareBean, cashPart(detail.value, 'borrow', false)),
  )
  const suffices = computed(() => usable.value.beans > 0 && !shortfall.value)
  const canOpenDeductShareBeanSheet = computed(() => deductShareBeanHasConfirmed.value || suffices.value)
  const deduction = computed(() => (isUsed.value ? chosen.value.yuan : 0))

  const rowText = computed(() => {
    if (deduction.value) return `-¥${fixed(deduction.value)}`
    if (deductShareBeanHasConfirmed.value) return '暂不使用'
    if (!account.shareBean) return '暂无可用'
    const missing = formatPoints(shortfall.value)
    if (shortfall.value) return `共${formatPoints(account.shareBean)}享豆，差${missing}享豆可抵扣`
    return suffices.value ? '去选择' : '不可抵扣'
  })

  async function myBean() {
    const finance = await fetchUserShareBean()
    if (finance) syncShareBeanBalanceFromDetail(finance, account)
  }

  watch(detail, (fee) => {
    syncShareBeanBalanceFromDetail(fee, account)
    if (!isUsed.value) return
    const applied = appliedShareBeans(fee)
    if (applied.yuan) chosen.value = applied
    else if (fee.shareBeanFlag === false) {
      // This price is more than the beans cover.
      checkout.deductShareBeanUseMode = 'none'
      deductShareBeanHasConfirmed.value = false
    }
  })

  function use(mode: 'none' | 'max') {
    checkout.deductShareBeanUseMode = mode
    deductShareBeanHasConfirmed.value = true
    chosen.value = usable.value
    return getFeeCalculate()
  }

  function openDeductShareBeanSheet() {
    if (conflict.value) return showToast(conflictText)
    if (!canOpenDeductShareBeanSheet.value) return
    deductShareBeanDraftMode.value = checkout.deductShareBeanUseMode
    deductShareBeanSheetVisible.value = true
  }

  /** Why beans can't be chosen now. */
  function refusal() {
    if (conflict.value) return conflictText
    return isUsed.value || suffices.value ? undefined : notUsable
  }

  function onSelectDeductShareBeanMax() {
    const text = refusal()
    if (text) showToast(text)
    else deductShareBeanDraftMode.value = 'max'
  }

  const closeDeductShareBeanSheet = () => (deductShareBeanSheetVisible.value = false)
  const onSelectDeductShareBeanNone = () => (deductShareBeanDraftMode.value = 'none')

  function confirmDeductShareBean() {
    const mode = deductShareBeanDraftMode.value
    const text = mode === 'max' && refusal()
    if (text) return showToast(text)
    closeDeductShareBeanSheet()
    void use(mode)
  }

  return reactive({
    account,
    isUsed,
    deduction,
    rowText,
    canOpenDeductShareBeanSheet,
    deductShareBeanSheetVisible,
    deductShareBeanDraftMode,
    /** What the sheet offers. */
    offer: computed(() => (isUsed.value ? chosen.value : usable.value)),
    isDeductShareBeanMaxOptionDisabled: computed(() => !isUsed.value && !suffices.value),
    myBean,
    use,
    openDeductShareBeanSheet,
    closeDeductShareBeanSheet,
    onSelectDeductShareBeanNone,
    onSelectDeductShareBeanMax,
    confirmDeductShareBean,
  })
}

export type ShareBeans = ReturnType<typeof useShareBeans>
