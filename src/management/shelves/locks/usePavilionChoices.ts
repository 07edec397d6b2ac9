import { shallowRef } from 'vue'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import type { Code } from '@/foundation/status/orderStates'
import { onLoad } from '@/runtime/pages'
import { queryManagedPavilions } from '../../common/managedPavilions'

/** The pavilions that a lock can be given to. */
export function usePavilionChoices() {
  const pavilions = shallowRef<Pavilion[]>([])

  async function loadPavilions() {
    pavilions.value = (await queryManagedPavilions()) ?? []
  }
  onLoad(loadPavilions)

  const nameOf = (code: Code) =>
    pavilions.value.find(({ warehouseCode }) => String(warehouseCode) === String(code))?.warehouse

  return { pavilions, loadPavilions, nameOf }
}
