import { computed, reactive, ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { givesUp, useLeavingGuard } from '@/foundation/navigation/useUnsaved'
import type { Sparse } from '@/foundation/records/sparse'
import { encodeFields, post, postJson, success } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { showToast } from '@/runtime/overlays'
import { openPage, topPage, usePage } from '@/runtime/pages'
import { takenOnce } from '../../common/takenOnce'
import {
  allIds,
  parseOrderIds,
  pickingKinds,
  queryUnDistribut,
  type PickingItem,
  type PickingKind,
} from './distribut'

/** "" undecided, "1" found, "2" not found, "3" not found and no other copy in stock */
export type Decision = '' | '1' | '2' | '3'
export type RunItem = PickingItem & { orderType: PickingKind; status: Decision; reallocating?: boolean }

/** The items of the started orders and what the keeper decides on each; nothing is kept when the page is left. */
export function usePickingRun() {
  const page = usePage()
  const { orderIds } = page.query
  const ids = parseOrderIds(orderIds)
  const orders = allIds(ids)

  const items = ref<RunItem[]>([])
  /** The kinds whose items are not here yet. */
  const missing = reactive(new Map<PickingKind, 'loading' | 'failed'>())
  const loading = computed(() => [...missing.values()].includes('loading'))
  const failed = computed(() => pickingKinds.filter((kind) => missing.get(kind) === 'failed'))
  const countOf = (decision: Decision) => items.value.filter(({ status }) => status === decision).length
  const found = computed(() => countOf('1'))
  const undecided = computed(() => countOf(''))
  const finished = ref(false)

  // Finishing with a list missing would close its orders without their items.
  const ready = computed(
    () => orders.length > 0 && !missing.size && !items.value.some(({ reallocating }) => reallocating),
  )

  async function loadKind(orderType: PickingKind) {
    missing.set(orderType, 'loading')
    const rows = rowsOf(await queryUnDistribut(ids[orderType], orderType))
    if (!rows) return void missing.set(orderType, 'failed')
    items.value.push(...rows.map((row) => ({ ...row, orderType, status: '' as const })))
    missing.delete(orderType)
  }

  const question = { content: '离开后，已确认的配货结果将不会保留。', confirmText: '继续配货' }
  useLeavingGuard(
    () => !finished.value && undecided.value < items.value.length,
    () => givesUp(question),
  )

  const load = () => pickingKinds.filter((kind) => ids[kind].length).forEach(loadKind)
  const retry = () => failed.value.forEach(loadKind)

  async function reDistribute(item: RunItem) {
    if (item.reallocating) return
    item.reallocating = true
    const { id: orderItemId, warehouseId: warehouseCode, orderType } = item
    const reply = await post<Sparse<{ bookItemId: string; latticeId: string }>>(
      `/client/applet/distribut/reDistribute?${encodeFields({ orderItemId, warehouseCode, orderType })}`,
    )
    item.reallocating = false
    if (!success(reply)) return
    const { bookItemId, latticeId } = reply.data ?? {}
    Object.assign(item, bookItemId ? { bookItemId, latticeId, matchStatus: 1, status: '' } : { status: '3' })
  }

  const send = takenOnce(() =>
    postJson('/client/applet/distribut/finishDistribute', {
      orderId: orders.join(','),
      orderItemFinishBeans: items.value.map((item) => ({
        matchStatus: item.status === '1' ? '1' : '2',
        orderItemId: item.id,
        bookItemId: item.bookItemId,
        orderId: item.loanOrderId ?? '',
        disOrderId: item.disOrderId,
        orderType: item.orderType,
      })),
    }),
  )

  const finish = useAction(async () => {
    if (!ready.value) return
    if (undecided.value) return showToast('全部确认完成后，才能完成', { duration: 1000 })
    // The way back from the result leads here; the run is not sent twice.
    const taken = finished.value ? 'taken' : await send()
    finished.value = taken === 'taken'
    if (taken && topPage() === page)
      await openPage('/pagesmanagement/bookMatching/BookMatchResult', { orderIds })
  })

  return {
    orders,
    items,
    loading,
    failed,
    found,
    undecided,
    ready,
    finished,
    load,
    retry,
    reDistribute,
    finish,
  }
}
