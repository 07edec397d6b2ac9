import { computed, ref } from 'vue'
import { store } from '@/foundation/store'
import type { PavilionStock } from '../shared/usePavilionStock'
import { studyPurchaseRows } from '../studyInventory'
import { useBookPage } from '../useBookPage'
import {
  offeredCopies,
  offerKey,
  purchaseOptions,
  sortOffers,
  warehouseOffer,
  type PurchaseOffer,
  type PurchaseSort,
} from './purchaseOffers'

/** All offers of used copies: those of pavilions, one for each, and those of personal studies. */
export function usePurchaseOffers({ rows }: PavilionStock) {
  const page = useBookPage()
  const purchaseSort = ref<PurchaseSort>('distance')
  const isDescending = ref(false)
  const purchaseWarehouseKey = ref('')

  const studies = computed(() =>
    page.findBooks || page.isScanBook ? [] : studyPurchaseRows(page.studyBookInventory),
  )
  const purchaseWarehouseList = computed(() => {
    const price = page.data?.secondPrice
    const pavilions = rows.value.flatMap(
      (row) => warehouseOffer(row, purchaseOptions(row, price, store.zhekouvalue)) ?? [],
    )
    return sortOffers([...pavilions, ...studies.value], purchaseSort.value, isDescending.value)
  })
  const count = computed(() => offeredCopies(purchaseWarehouseList.value))

  const isGradePage = computed(() => !!purchaseWarehouseKey.value)
  /** The offer of the grade page; undefined when a reload has found it sold out. */
  const opened = computed(() => {
    const offer = purchaseWarehouseList.value.find((one) => offerKey(one) === purchaseWarehouseKey.value)
    return offer?.sourceType === 'warehouse' ? offer : undefined
  })
  const open = (offer?: PurchaseOffer) => void (purchaseWarehouseKey.value = offer ? offerKey(offer) : '')

  /** The same key once more turns the order round. */
  function changePurchaseSort(by: PurchaseSort) {
    isDescending.value = by === purchaseSort.value && !isDescending.value
    purchaseSort.value = by
  }

  return {
    purchaseWarehouseList,
    count,
    purchaseSort,
    isDescending,
    changePurchaseSort,
    isGradePage,
    opened,
    open,
  }
}

export type PurchaseOffers = ReturnType<typeof usePurchaseOffers>
