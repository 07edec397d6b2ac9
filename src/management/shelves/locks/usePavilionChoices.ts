import { shallowRef } from 'vue'
import { onLoad } from '@/runtime/pages'
import { queryManagedPavilions } from '../../common/managedPavilions'

/** The pavilions that a lock can be given to. */
export function usePavilionChoices() {
  const warehouseList = shallowRef<{ value: string; text: string }[]>([])

  async function loadPavilions() {
    warehouseList.value = ((await queryManagedPavilions()) ?? []).map(({ warehouseCode, warehouse }) => ({
      value: String(warehouseCode),
      text: warehouse ?? '',
    }))
  }
  onLoad(loadPavilions)

  return { warehouseList, loadPavilions }
}
