import { computed, reactive, ref, watch, type Ref } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { orZero } from '@/foundation/money'
import { getData, isRefused, post, type Reply } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { showModal } from '@/runtime/overlays'
import { useAnswer } from '../../common/useAnswer'
import { useSelection, type Selection } from '@/foundation/async/useSelection'
import { pavilionDetail } from '@/foundation/records/pavilions'
import { type DeliverList, type ExpressTransOrder, type TakeGroup } from './expressTransOrder'
import { say } from '../../common/say'

/** What a courier takes from one pavilion and delivers to it. */
export function useTransfers(warehouseCode: string) {
  const place = useAnswer(() => pavilionDetail(warehouseCode))
  const lattices = useAnswer((latticeCode) =>
    getData<{ smartLockId?: string | null }[]>('/client/bookLattice/queryAll', { latticeCode }),
  )
  const take = useAnswer(() =>
    getData<TakeGroup[]>('/client/applet/bookWarehouse/queryWarehouseTakeList', { warehouseCode }),
  )
  const deliver = useAnswer(() =>
    getData<DeliverList>('/client/applet/bookWarehouse/queryWarehouseArriveList', { warehouseCode }),
  )

  /** By the names of their pavilions, so that they stay unfolded when the list is read again. */
  const unfolded = reactive(new Set<string | null | undefined>())
  const groups = computed(() =>
    rowsIn(take.data.value).map(({ bookWarehouseInfoAndNumBean: to, takeBookBean }) => ({
      to,
      orders: rowsIn(takeBookBean),
      isopen: unfolded.has(to?.warehouse),
    })),
  )
  const deliveries = computed(() => rowsIn(deliver.data.value?.operateExpressTransOrders))
  const takeCount = computed(() => groups.value.reduce((sum, { to }) => sum + orZero(to?.orderNum), 0))
  const deliverCount = computed(() => orZero(deliver.data.value?.orderNum))
  const smartLockId = computed(() => rowsIn(lattices.data.value)[0]?.smartLockId)
  const toTake = computed(() => groups.value.flatMap(({ orders }) => orders))
  const taking = useSelection(() => toTake.value)
  const delivering = useSelection(() => deliveries.value)

  /** 0 take, 1 deliver */
  const titleActive = ref(0)
  const bubble = ref(false)
  watch(titleActive, () => (bubble.value = false))

  async function loadPlace() {
    await place.load()
    const code = place.data.value?.scheduleLatticeCode
    if (code) await lattices.load(code)
  }

  /** True when everything has come. */
  async function load() {
    await Promise.all([loadPlace(), take.load(), deliver.load()])
    return [place, take, deliver].every(({ state }) => state.value === 'loaded')
  }

  function toggleGroup({ to }: { to?: TakeGroup['bookWarehouseInfoAndNumBean'] }) {
    if (!unfolded.delete(to?.warehouse)) unfolded.add(to?.warehouse)
    bubble.value = false
  }

  /** Only the orders of one group are taken at a time. */
  function tickToTake(order: ExpressTransOrder, group: ExpressTransOrder[]) {
    if (!group.some(taking.has)) taking.clear()
    taking.toggle(order)
  }

  interface Action {
    selection: Selection<ExpressTransOrder>
    /** Reads the list again; nothing when that fails. */
    load: () => Promise<unknown>
    rows: Readonly<Ref<ExpressTransOrder[]>>
    send: (ids: string) => Promise<Reply>
    none: string
    done: string
  }

  let isRefusal = false
  const move = recordStep({
    async send({ send }: Action, ids: string[]) {
      const reply = await send(ids.join(','))
      isRefusal = isRefused(reply)
      return reply
    },
    read: async ({ load, rows }: Action) => ((await load()) === undefined ? undefined : rows.value),
    // After a refusal another courier has them.
    isDone: (rows, _action, ids) => !isRefusal && !rows.some(({ id }) => ids.includes(id)),
    done(_reply, { selection, done }, ids) {
      selection.untick(ids)
      say(done)
    },
  })

  const act = useAction(async (action: Action) => {
    bubble.value = false
    const ids = action.selection.chosen.value.map(({ id }) => id)
    await (ids.length ? move(action, ids) : say(action.none))
  })

  const takeSure = () =>
    act({
      selection: taking,
      load: take.load,
      rows: toTake,
      send: (ids) => post('/client/expressTransOrder/boyTakeBook', { ids }),
      none: '请勾选想要取走的订单！',
      done: '已取走，请尽快送达！',
    })

  const arriveSure = () =>
    act({
      selection: delivering,
      load: deliver.load,
      rows: deliveries,
      send: (ids) => post('/client/expressTransOrder/boyArriveBook', { ids }),
      none: '请勾选送达的订单！',
      done: '已送达！',
    })

  /** The customer never brought the books of the ticked orders. */
  async function cancelfun() {
    bubble.value = false
    if (!(await showModal({ title: '请确认用户未送达?', confirmText: '未送达' }))) return
    await act({
      selection: taking,
      load: take.load,
      rows: toTake,
      send: (ids) => getData('/client/expressTransOrder/uerUndeliveredWarehouse', { ids }),
      none: '请勾选未送达的订单！',
      done: '已处理',
    })
  }

  return {
    place,
    take,
    deliver,
    groups,
    deliveries,
    takeCount,
    deliverCount,
    smartLockId,
    taking,
    delivering,
    titleActive,
    bubble,
    busy: act.busy,
    load,
    loadPlace,
    toggleGroup,
    tickToTake,
    takeSure,
    arriveSure,
    cancelfun,
  }
}
