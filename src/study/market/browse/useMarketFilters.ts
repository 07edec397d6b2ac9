import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { showToast } from '@/runtime/overlays'
import { onUnload } from '@/runtime/pages'
import { positionOf } from '@/foundation/place/distance'
import { studyPlatform } from '../../common/studyPlatform'
import { noPriceChoice, type MarketFilters, type MenuSort } from './marketFilters'

export type Panel = 'sort' | 'price' | 'delivery'

/** The market's sort and filters with their panels; `reload` runs whenever one of them really changes. */
export function useMarketFilters(reload: () => unknown) {
  const filters = shallowRef<MarketFilters>({ defaultSort: 'newest', ...noPriceChoice(), deliveryType: '' })
  const panel = ref<Panel>()
  const locating = ref(false)
  const newestPosition = latest()
  onUnload(newestPosition.drop)

  /** Opens a panel, or closes the open one; a running position query is given up. */
  function togglePanel(next?: Panel) {
    newestPosition.drop()
    locating.value = false
    panel.value = panel.value === next ? undefined : next
  }

  function apply(change: Partial<MarketFilters>) {
    togglePanel()
    const isSame = Object.entries(change).every(
      ([name, value]) => filters.value[name as keyof MarketFilters] === value,
    )
    if (isSame) return
    filters.value = { ...filters.value, ...change }
    void reload()
  }

  async function chooseSort(defaultSort: MenuSort) {
    if (defaultSort !== 'nearest') return apply({ defaultSort, priceSort: '' })
    if (locating.value) return
    panel.value = undefined
    locating.value = true
    const answer = await newestPosition(studyPlatform.getLocation(10_000))
    if (!answer) return
    locating.value = false
    const position = positionOf(answer.value)
    if (position) apply({ defaultSort, priceSort: '', ...position })
    else showToast(answer.failure ? '无法获取位置，请开启定位后重试' : '定位失败，请稍后重试')
  }

  return { filters, panel, locating, togglePanel, apply, chooseSort }
}

export type MarketFiltering = ReturnType<typeof useMarketFilters>
