import { computed, reactive, ref, watch } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import type { Amount } from '@/foundation/money'
import { useKept } from '@/foundation/navigation/useKept'
import { isNewSum } from '@/foundation/pay/newSum'
import { isRefused, postJson, success } from '@/foundation/request'
import { requireStudyLogin } from '@/foundation/request/studyLogin'
import { readStudyBalance } from '@/orders/shared/useStudyPayment'
import { isOrderInDoubt } from '@/payment/useOrderRun'
import { hideToast, showToast } from '@/runtime/overlays'
import { onLoad, onShow, usePage } from '@/runtime/pages'
import { useChosenAddress } from '../common/useChosenAddress'
import { orderPath } from '../record/studyOrder'
import { commonModes, costOf, orderPayload, sumsOf, type Mode } from './checkoutProduct'
import { useCheckoutProducts } from './useCheckoutProducts'
import { useOrdering } from './useOrdering'
import { usePickupStudy } from './usePickupStudy'

export const noCommonMode = '所选商品配送方式不一致，请分开购买'

export function useCheckout() {
  const page = usePage()
  const goods = useCheckoutProducts(setProducts)
  const { products } = goods
  const modes = computed(() => commonModes(products.value))
  const kept = useKept({ mode: undefined as Mode | undefined })
  const mode = computed(() => kept.mode ?? 'self')
  const remark = ref('')
  const balance = ref('0.00')
  const calculated = ref<Amount>()
  const sums = computed((): ReturnType<typeof sumsOf> => {
    const { goods, freight } = costOf(ordering.orders.value) ?? { goods: calculated.value }
    return sumsOf(products.value, mode.value, goods, freight)
  })

  const study = usePickupStudy(() => products.value[0]?.bookstoreId)
  const delivery = useChosenAddress({ isWanted: () => mode.value === 'express', loaded: () => calculate() })
  const { address } = delivery
  const lacksAddress = () =>
    mode.value === 'express' && !(address.value?.address || address.value?.addressDetail)

  const payload = () => orderPayload(products.value, mode.value, remark.value, address.value)
  const ordering = useOrdering({
    goods: goods.wanted,
    payload,
    address: () => address.value,
    shown: () => ({ mode: mode.value, price: sums.value.priceText }),
    isPriceSeen: () => isPriceSeen({ priced: true }),
  })

  let calculation = 0
  async function askPrice() {
    const own = ++calculation
    const reply = await postJson<{ productAmount?: Amount }>(
      `${orderPath}/calculate`,
      payload(),
      'organizeNo',
    )
    // A stale response must not overwrite a newer price.
    if (success(reply) && own === calculation) calculated.value = reply.data?.productAmount
    return reply
  }

  function calculate() {
    if (!ordering.isOrdered() && modes.value.length && !lacksAddress()) void askPrice()
  }

  /** Once it is `priced`, a refusal says nothing new: what the order costs is compared before it is paid. */
  async function isPriceSeen({ priced = false } = {}) {
    const shown = sums.value.priceText
    const reply = await askPrice()
    if (priced && isRefused(reply)) {
      hideToast()
      return true
    }
    if (!success(reply)) return false
    const isNew = isNewSum(shown, sums.value.priceText)
    // The rows show their own prices.
    if (isNew) void goods.reloadProducts()
    return !isNew
  }

  function chooseMode(chosen: Mode) {
    kept.mode = chosen
    void delivery.loadDefault()
    calculate()
  }

  function setProducts() {
    void (modes.value.includes('self') ? study.checkLocation() : study.loadBookstore())
    chooseMode(modes.value.find((one) => one === kept.mode) ?? modes.value[0] ?? 'self')
  }

  const balanceEnough = computed(() => Number(balance.value) >= Number(sums.value.priceText))
  // The price may rise while the sheet is open.
  watch(balanceEnough, (isEnough) => isEnough || (ordering.payType.value = 'wechat'))

  const openPayment = useAction(async () => {
    if (!modes.value.length) return showToast(noCommonMode)
    if (lacksAddress()) return showToast(delivery.isKnown.value ? '请先选择收货地址' : '地址加载中，请稍候')
    const { priceText } = sums.value
    if (ordering.isOrdered() || !(await ordering.clearUp())) return
    // An order that was found has its own price, which the sheet shows.
    if (ordering.isOrdered()) isNewSum(priceText, sums.value.priceText)
    else if (!(await isPriceSeen())) return
    ordering.payType.value = balanceEnough.value ? 'balance' : 'wechat'
    ordering.paymentVisible.value = true
  })

  const retry = useAction(async () => {
    // An order whose answer was lost may hold the last piece.
    if (!(await ordering.clearUp())) return
    if (ordering.isOrdered()) ordering.closePayment()
    else await goods.reloadProducts()
  })

  onLoad(async (query) => {
    if (!requireStudyLogin()) return
    void goods.start(query)
    balance.value = (await readStudyBalance()) ?? balance.value
  })

  onShow(() => {
    if (!requireStudyLogin() || ordering.isOrdered()) return
    if (modes.value.includes('self')) void study.checkLocation()
    // An order in doubt may hold the goods, and then they have no price any more.
    if (!isOrderInDoubt(page)) calculate()
  })

  return reactive({
    ...goods,
    ...study,
    ...ordering,
    modes,
    mode,
    chooseMode,
    address,
    isAddressKnown: delivery.isKnown,
    chooseAddress: delivery.choose,
    remark,
    balance,
    sums,
    retry,
    openPayment,
    opening: openPayment.busy,
  })
}
