import { computed } from 'vue'
import { rowsIn } from '@/foundation/request/rowsOf'
import { showToast } from '@/runtime/overlays'
import type { ApplyGroup } from '../../people/person'
import { auditSummary } from '../../shared/warehouseAccess/warehouseAccessClient'
import { useDirectList } from '../../useDirectList'
import { useChange } from '../common/useChange'
import { useLoad } from '../common/useLoad'
import { request, warehouseAccess } from '../organizeAdminClient'
import { decide, mergeGroups, type Application } from './applications'

/** The applications to the user's organisations and pavilions. Each side loads, and may fail, on its own. */
export function useJoinReview() {
  const organizations = useLoad(async () =>
    rowsIn(await request<ApplyGroup<Application>[]>('/applet/userOrganize/queryUserJoinApplyList')),
  )
  const pavilions = useLoad(async () => rowsIn((await auditSummary())?.warehouses))
  const pending = useDirectList<Application>(
    async (paging) => (pavilions.data?.length ? warehouseAccess.get('pendingApplications', paging) : []),
    { pageSize: 100 },
  )

  const groups = computed(() =>
    mergeGroups(organizations.data ?? [], pavilions.data, pavilions.data ? pending.rows.value : []),
  )
  const warehouseError = computed(() => pavilions.error || (pavilions.data ? pending.error.value : ''))
  const loading = computed(() => organizations.loading || pavilions.loading || pending.busy.value)
  const hasMore = computed(() => !!pavilions.data && pending.state.value === 'more')
  const loadMore = () => hasMore.value && pending.loadMore()

  async function loadWarehouses() {
    pavilions.reset()
    if (await pavilions.load()) await pending.restart()
  }

  function reload() {
    organizations.reset()
    return Promise.all([organizations.load(), loadWarehouses()])
  }

  const { change, busy } = useChange()

  const review = ({ type, checkedArr }: { type: 1 | 2; checkedArr: string[] }) =>
    change(async () => {
      const rows = groups.value
        .flatMap((group) => group.userOrganizeJoinApplyList)
        .filter(({ auditKey }) => checkedArr.includes(auditKey))
      if (!rows.length) return
      showToast(await decide(rows, type === 1))
      await reload()
    })

  return {
    groups,
    organizations,
    warehouseError,
    loading,
    hasMore,
    busy,
    reload,
    loadWarehouses,
    loadMore,
    review,
  }
}
