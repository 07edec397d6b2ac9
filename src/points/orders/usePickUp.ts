import { computed, reactive, shallowRef, watch } from 'vue'
import { useWriteOffCode } from '@/foundation/writeOff/useWriteOffCode'
import { writeOffSteps } from '@/foundation/writeOff/writeOffCodes'
import { awaitsScan, mallOrderTypes } from '../shared/orderProduct'
import { fetchStoreInfo, type StoreInfo } from './orderLinks'
import type { useOrderRecord } from './useOrder'

type OrderRecord = Pick<ReturnType<typeof useOrderRecord>, 'order' | 'failed' | 'loading' | 'load'>

/** The pavilion of an order, and its write-off code for as long as the goods wait there. */
export function usePickUp({ order, failed, loading, load }: OrderRecord, wanted = () => true) {
  const storeInfo = shallowRef<StoreInfo>()
  const storeName = computed(() => storeInfo.value?.name || order.value?.warehouseName || '')
  // Each time the order has been read, since an earlier answer may have been lost.
  watch(loading, async (isLoading) => {
    const code = order.value?.warehouseCode
    if (isLoading || failed.value || !code) return
    storeInfo.value = (await fetchStoreInfo(code)) ?? storeInfo.value
  })

  const onScanned = () => {
    order.value &&= { ...order.value, orderVerifyType: '3' }
    return load()
  }
  const { writeOffCodeUrl, lapsed, makeCode, stopCode } = useWriteOffCode(onScanned, { keeps: true })
  const needsCode = computed(() => !!order.value && awaitsScan(order.value) && wanted())
  watch(needsCode, (needed) => {
    if (!needed) return stopCode()
    const {
      id: orderId,
      orderType = mallOrderTypes.pickup,
      warehouseCode: returnWarehouseCode,
    } = order.value!
    void makeCode({ orderId, orderType, returnWarehouseCode, orderFetchType: writeOffSteps.pickUp })
  })

  const code = reactive({ url: writeOffCodeUrl, lapsed, onRenew: () => makeCode() })
  return { storeInfo, storeName, needsCode, code }
}
