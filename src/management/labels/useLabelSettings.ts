import { computed, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { updateWarehouse, warehouseDetail, type WarehouseChange } from '../common/bookWarehouse'
import { codeWarehouse } from '../common/pavilionContext'
import type { LabelLook } from './labelDrawing'

/** What the current pavilion's labels show, and the dialog for it, which opens by itself while they have no text. */
export function useLabelSettings() {
  /** Undefined until the pavilion has been read. */
  const look = shallowRef<LabelLook>()
  const isOpen = ref(false)
  const latticeName = ref('')
  const showLatticeType = ref<string | number | null>()
  const newest = latest()

  function edit() {
    latticeName.value = String(look.value?.latticeName ?? '')
    showLatticeType.value = look.value?.showLatticeType ?? 2
    isOpen.value = true
  }

  async function load() {
    const pavilion = await newest(warehouseDetail(codeWarehouse()))
    if (!pavilion) return
    look.value = pavilion
    if (pavilion.latticeName) isOpen.value = false
    else edit()
  }

  /** Saving what was never loaded would overwrite the pavilion's settings with defaults. */
  const open = useAction(async () => {
    if (!look.value) await load()
    if (look.value) edit()
  })

  const save = useAction(async (more: WarehouseChange = {}) => {
    const change = { showLatticeType: showLatticeType.value, latticeName: latticeName.value, ...more }
    if (!(await updateWarehouse(codeWarehouse(), change))) return
    // Not read again: the server may show it a second late, and labels would go on with the former text.
    look.value = { ...look.value, ...change } as LabelLook
    isOpen.value = false
  })

  const internal = computed(() => isMembersOnly(look.value ?? {}))

  return { look, internal, isOpen, latticeName, showLatticeType, load, open, save }
}
