import { computed } from 'vue'
import { store } from '@/foundation/store'
import { removeStorage, setStorage } from '@/phone/storage'
import { backPage, pageStack, relaunchPage, replacePage } from '@/runtime/pages'
import { nextSteps } from './orderResult'
import type { PayResult } from './usePayResult'

const shell = '/pages/index/index'

interface Step {
  name: string
  go: () => unknown
}

/** The ways on from a result page, as its buttons; the last one is the main one. */
export function useNextSteps(result: PayResult) {
  const { query, kind, isScanBook, isSecondScanCode, orderId, isGroup, condata, payStatus } = result
  const next = computed(() => condata.value && nextSteps(condata.value, isScanBook))

  /** Back to the page that has paid, if it still waits below. */
  const isBelow = query.zaici === '1'
  const goOrder = () => (isBelow ? backPage() : replacePage(kind.detail, { id: condata.value!.id }))
  /** A list of orders; an app that has none shows this one. */
  const goList = async (list: string) => (await replacePage(list)) || goOrder()

  async function goDetail() {
    if (isBelow) return backPage()
    if (isGroup) return goList('/pagesmy/pages/other/borrowedListOrder')
    if (next.value === 'done') return goOrder()
    const { warehouseCode } = condata.value!
    return replacePage('/pageshome/pages/other/takeTheBook', { type: kind.take, id: orderId, warehouseCode })
  }

  const goLookBookOrder = () => goList(kind.list)

  async function goIndex() {
    // The book page offers the copy again.
    if (payStatus.value === 'pending' && isSecondScanCode) setStorage('resetData', 'resetData')
    if (store.verdoscope === 1) {
      store.setValue('verdoscope', 0)
      removeStorage('organizeId')
      store.setIndexPage(0)
      return relaunchPage(shell)
    }
    return pageStack.length > 1 ? backPage(2) : relaunchPage(shell)
  }

  const back: Step = { name: '返回', go: goIndex }
  return computed((): Step[] => {
    if (payStatus.value === 'pending') return [back, { name: '继续支付', go: goLookBookOrder }]
    if (payStatus.value === 'failed') return [back, { name: '重试', go: goIndex }]
    if (!next.value) return [back, { name: '重试', go: result.refresh }]
    if (next.value === 'wait') return [{ name: '等待通知', go: goDetail }]
    if (next.value === 'done') return [{ name: '完成', go: goDetail }]
    return [
      { name: '稍后取书', go: goLookBookOrder },
      { name: '去取书', go: goDetail },
    ]
  })
}
