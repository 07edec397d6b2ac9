import { computed, reactive, ref, watch } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { orZero } from '@/foundation/money'
import { getData, isLost, post, success, type Reply } from '@/foundation/request'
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

  const groups = computed(() =>
    rowsIn(take.data.value).map((group) =>
      reactive({ to: group.bookWarehouseInfoAndNumBean, orders: rowsIn(group.takeBookBean), isopen: false }),
    ),
  )
  const deliveries = computed(() => rowsIn(deliver.data.value?.operateExpressTransOrders))
  const takeCount = computed(() => groups.value.reduce((sum, { to }) => sum + orZero(to?.orderNum), 0))
  const deliverCount = computed(() => orZero(deliver.data.value?.orderNum))
  const smartLockId = computed(() => rowsIn(lattices.data.value)[0]?.smartLockId)
  const taking = useSelection(() => groups.value.flatMap(({ orders }) => orders))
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

  const load = () => Promise.all([loadPlace(), take.load(), deliver.load()])

  function toggleGroup(group: { isopen: boolean }) {
    group.isopen = !group.isopen
    bubble.value = false
  }

  /** Only the orders of one group are taken at a time. */
  function tickToTake(order: ExpressTransOrder, group: ExpressTransOrder[]) {
    if (!group.some(taking.has)) taking.clear()
    taking.toggle(order)
  }

  interface Action {
    selection: Selection<ExpressTransOrder>
    list: { load: () => Promise<void> }
    send: (ids: string) => Promise<Reply>
    none: string
    done: string
  }

  const act = useAction(async ({ selection, list, send, none, done }: Action) => {
    bubble.value = false
    const ids = selection.chosen.value.map(({ id }) => id)
    if (!ids.length) return say(none)
    const reply = await send(ids.join(','))
    // Without an answer the orders may have moved on all the same; the list tells.
    if (!success(reply) && !isLost(reply)) return
    if (success(reply)) {
      selection.clear()
      say(done)
    }
    await list.load()
  })

  const takeSure = () =>
    act({
      selection: taking,
      list: take,
      send: (ids) => post('/client/expressTransOrder/boyTakeBook', { ids }),
      none: '请勾选想要取走的订单！',
      done: '已取走，请尽快送达！',
    })

  const arriveSure = () =>
    act({
      selection: delivering,
      list: deliver,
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
      list: take,
      send: (ids) => getData('/client/expressTransOrder/uerUndeliveredWarehouse', { ids }),
      none: '请勾选未送达的订单！',
      done: '已处理',
    })
  }

  return {
    ...{ place, take, deliver, groups, deliveries, takeCount, deliverCount, smartLockId },
    ...{ taking, delivering, titleActive, bubble, busy: act.busy },
    ...{ load, loadPlace, toggleGroup, tickToTake, takeSure, arriveSure, cancelfun },
  }
}
