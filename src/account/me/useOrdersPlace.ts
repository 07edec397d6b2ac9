import { computed, watch, type Ref } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import type { Me } from './useMe'

/**
 * The place that the recent orders took last, held until their list stands there again: what is below must not move under
 * the finger. `block` is what holds the list.
 */
export function useOrdersPlace(me: Me, block: Ref<HTMLElement | null>, list: Ref<object | null>) {
  function keep() {
    const count = me.borrowed?.length
    // A tab that the reader has left meanwhile has no height.
    const height = list.value && block.value?.offsetHeight
    if (count && height) setStorage('shownOrders', { count, height })
    if (count === 0) removeStorage('shownOrders')
  }
  watch([list, () => me.borrowed], keep, { flush: 'post' })

  const isAwaited = () => me.state !== 'visitor' && !list.value && me.borrowed?.length !== 0
  return computed(() => (isAwaited() ? getStorage('shownOrders') : undefined))
}
