import { computed, ref, shallowRef, watch } from 'vue'
import { latest } from '@/foundation/async/latest'
import { dateMillis } from '@/foundation/format/dates'
import { showToast } from '@/runtime/overlays'
import { onShow } from '@/runtime/pages'
import {
  bookableWindow,
  isBookable,
  pickupDays,
  type PickupDay,
  type PickupWindow,
} from '../../common/pickupWindows'
import { useChosenAddress } from '../../common/useChosenAddress'
import { askAfterSale } from '../afterSaleCase'
import type { RefundCase } from './useRefundCase'

export const windowGone = '取件时间已失效，请重新选择'

/** Where and when the platform's courier collects the return, and his price where the buyer prepays it. */
export function usePickupBooking(refund: RefundCase, isActive: () => boolean, needsQuote: () => boolean) {
  const { address, addressId, isKnown, loadDefault, choose } = useChosenAddress({ isWanted: isActive })
  const days = shallowRef<PickupDay[]>([])
  const pickupWindow = shallowRef<PickupWindow>()
  const pickerVisible = ref(false)

  const canBook = (given?: PickupWindow) =>
    !!given && isBookable(given, dateMillis(refund.sale?.buyerReturnDeadline))

  function ensureWindow() {
    if (isActive() && !pickerVisible.value)
      pickupWindow.value = bookableWindow(pickupDays(Date.now(), canBook), pickupWindow.value?.start)
  }

  function chooseWindow() {
    days.value = pickupDays(Date.now(), canBook)
    pickerVisible.value = days.value.length > 0
    if (!pickerVisible.value) showToast('暂无可选取件时间，请联系客服')
  }

  function confirmWindow(chosen: PickupWindow) {
    if (canBook(chosen)) {
      pickupWindow.value = chosen
      pickerVisible.value = false
    } else {
      showToast(windowGone)
      chooseWindow()
    }
  }

  const quote = ref<number>()
  const quoting = ref(false)
  const newest = latest()
  const quotedAddress = computed(() => (isActive() && needsQuote() ? addressId.value : undefined))

  async function loadQuote() {
    const pickupAddressId = quotedAddress.value
    quote.value = undefined
    quoting.value = !!pickupAddressId
    if (!pickupAddressId) return newest.drop()
    const asked = askAfterSale('estimateFreight', { afterSaleId: refund.afterSaleId, pickupAddressId })
    const text = await newest(asked.then((data) => String(data ?? '').trim()))
    if (text === undefined) return
    quoting.value = false
    if (text && Number.isFinite(Number(text)) && Number(text) >= 0) quote.value = Number(text)
  }

  // The address itself is watched too: it may have been edited under the same id.
  watch([quotedAddress, address], loadQuote)
  watch(isActive, () => {
    ensureWindow()
    void loadDefault()
  })
  // What was "明天" yesterday is today, also in an open picker.
  onShow(() => (pickerVisible.value ? chooseWindow() : ensureWindow()))

  return {
    address,
    addressId,
    isAddressKnown: isKnown,
    chooseAddress: choose,
    days,
    pickupWindow,
    pickerVisible,
    canBook,
    chooseWindow,
    confirmWindow,
    quote,
    quoting,
  }
}
