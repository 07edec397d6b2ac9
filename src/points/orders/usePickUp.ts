import { computed, reactive, shallowRef, watch, type Ref } from 'vue'
import { useWriteOffCode } from '@/foundation/writeOff/useWriteOffCode'
import { awaitsScan, type OrderProduct } from '../shared/orderProduct'
import { fetchStoreInfo, type StoreInfo } from './orderLinks'

/** The pavilion of an order, and its write-off code for as long as the goods wait there. */
export function usePickUp(order: Ref<OrderProduct | undefined>, reload: () => unknown, wanted = () => true) {
  const storeInfo = shallowRef<StoreInfo>()
  const storeName = computed(() => storeInfo.value?.name || order.value?.warehouseName || '')
  watch(
    () => order.value?.warehouseCode,
    async (code) => code && (storeInfo.value = await fetchStoreInfo(code)),
  )

  const onScanned = () => {
    order.value &&= { ...order.value, orderVerifyType: '3' }
    return reload()
  }
  const { writeOffCodeUrl, lapsed, makeCode, stopCode } = useWriteOffCode(onScanned, { keeps: true })
  const needsCode = computed(() => !!order.value && awaitsScan(order.value) && wanted())
  watch(needsCode, (needed) => {
    if (!needed) return stopCode()
    const { id: orderId, orderType = 4, warehouseCode: returnWarehouseCode } = order.value!
    void makeCode({ orderId, orderType, returnWarehouseCode, orderFetchType: 1 })
  })

  const code = reactive({ url: writeOffCodeUrl, lapsed, onRenew: () => makeCode() })
  return { storeInfo, storeName, needsCode, code }
}
