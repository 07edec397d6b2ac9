import { ref, type Ref } from 'vue'
import { createdOnce } from '@/foundation/async/createdOnce'
import { useRecord } from '@/foundation/async/useRecord'
import { useUnsaved } from '@/foundation/navigation/useUnsaved'
import { useMapPicking } from '@/foundation/place/useMapPicking'
import { postJson } from '@/foundation/request'
import { store } from '@/foundation/store'
import { onLoad, openPage, topPage, usePage } from '@/runtime/pages'
import type { JoinApply } from '../shared/bookWarehouseJoinApply'

export const addApplication = createdOnce(({ chuanid, record }: { chuanid?: string; record: JoinApply }) =>
  chuanid
    ? postJson<JoinApply>('/client/bookWarehouseUpdateApply/add', record)
    : postJson<JoinApply>('/client/bookWarehouse/add', record, 'organizeNo'),
)

/** The record of a form: `blank`, or with `chuanid` the one that `read` gives, and none until that is there. */
export function useApplicationForm(
  blank: JoinApply,
  read: (chuanid: string) => Promise<JoinApply | undefined>,
  { needsLogin = false } = {},
) {
  const page = usePage()
  const chuanid = page.query.chuanid ?? ''
  const form: Ref<JoinApply | undefined> = ref(chuanid ? undefined : blank)
  const stored = useRecord(() => read(chuanid))

  async function load() {
    const record = await stored.load()
    form.value ??= record
  }
  onLoad(() => chuanid && load())
  useUnsaved(() => form.value)

  const pickRegion = useMapPicking(
    (address, { result: { location } }) =>
      Object.assign(form.value!, address, { latitude: location.lat, longitude: location.lng }),
    {
      quiet: true,
      keepsFlag: true,
      asked: () => needsLogin && !store.loginStatus && topPage() === page && openPage('/pages/index/login'),
    },
  )

  function confirm(editStore = '1') {
    // A second tap would put two confirmations on the stack.
    if (topPage() !== page) return
    store.setValue('jointlyData', form.value)
    return openPage('/pagesknowledge/pages/bookstoreConfirm', { chuanid, editStore })
  }

  return { form, failed: stored.failed, load, pickRegion, confirm }
}
