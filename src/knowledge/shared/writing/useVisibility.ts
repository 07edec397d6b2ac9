import { reactive } from 'vue'
import { usePage } from '@/runtime/pages'

interface Privacy {
  privacyStatus?: number | string | null
  privacyScope?: string | null
}

/** Who may see a post, in the fields that are sent. `privacyScope` is undefined outside a circle. */
export function useVisibility() {
  const { isCreateByWarehouseInside, warehouseCode = '' } = usePage().query
  const inCircle = isCreateByWarehouseInside === '1'
  const visibility = reactive({
    privacyStatus: inCircle ? 3 : 2,
    privacyScope: inCircle ? warehouseCode : undefined,
  })

  function takeVisibility({ privacyStatus, privacyScope }: Privacy) {
    visibility.privacyStatus = Number(privacyStatus) || visibility.privacyStatus
    visibility.privacyScope = privacyScope || visibility.privacyScope
  }

  return { visibility, takeVisibility }
}
