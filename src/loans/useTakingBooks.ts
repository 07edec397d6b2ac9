import { computed, ref, shallowRef } from 'vue'
import type { BookWarehouse } from '@/discovery/bookWarehouse'
import { latest } from '@/foundation/latest'
import { getData, post, success } from '@/foundation/request'
import { useAction } from '@/foundation/useAction'
import { closeBluetooth } from '@/phone/bluetooth'
import { removeStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { backPage, onLoad, onShow, replacePage } from '@/runtime/pages'
import type { LoanOrderItem } from './loanOrderItem'
import { findLocks, groupByLattice, hasDoors, type LatticeGroup } from './lock/latticeGroups'
import { useDoors } from './lock/useDoors'
import { useWriteOffCode } from './useWriteOffCode'

interface TakeQuery {
  type: 'borrow' | 'second'
  id: string
  warehouseCode: string
  isBack?: string
}

/** From the way to the pavilion to the reader's word that all books have been taken. */
export function useTakingBooks() {
  const query = ref<TakeQuery>({ type: 'borrow', id: '', warehouseCode: '' })
  const isSecond = computed(() => query.value.type === 'second')
  const orders = computed(() => (isSecond.value ? '/client/orderSecond' : '/client/orderLoan'))

  const warehouseDetail = shallowRef<BookWarehouse>()
  /** Every copy of the order as it came, and the same by lattice. */
  const orderListWithoutSmart = shallowRef<LoanOrderItem[]>([])
  const orderList = ref<LatticeGroup[]>([])
  const orderHaveSmart = ref(false)
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const modalshow = ref(false)
  const newest = latest()

  const orderFetchType = computed(() => Number(warehouseDetail.value?.orderFetchType ?? 1))
  const writeOff = useWriteOffCode()
  const doors = useDoors(orderList, () => (modalshow.value = true))

  onLoad<TakeQuery>((given) => {
    Object.assign(query.value, given)
    removeStorage('openLockStatus')
    void closeBluetooth()
  })

  onShow(() => {
    // The phone's own questions hide the page for a moment, and the doors go on.
    if (!doors.isOpenDoorState.value) void load()
  })

  async function load() {
    const { id: orderId, warehouseCode } = query.value
    const answers = await newest(
      Promise.all([
        getData<BookWarehouse | null>('/client/bookWarehouse/detail', { status: 1, warehouseCode }),
        getData<LoanOrderItem[]>(`${orders.value}/items`, { orderId }),
      ]),
    )
    if (!answers) return
    const [pavilion, items] = answers
    if (!pavilion?.data || !items?.data) {
      if (state.value !== 'ready') state.value = 'failed'
      return
    }
    warehouseDetail.value = pavilion.data
    if (orderFetchType.value === 2)
      void writeOff.makeCode({ orderId, orderType: isSecond.value ? 2 : 1, orderFetchType: 1 })
    else writeOff.verifyStatus.value = 1

    const groups = groupByLattice(items.data)
    const found = await newest(findLocks(groups).then((locked) => ({ locked })))
    if (!found) return
    orderListWithoutSmart.value = items.data
    orderList.value = found.locked ?? groups
    if (found.locked) orderHaveSmart.value = hasDoors(found.locked)
    state.value = 'ready'
  }

  function retry() {
    state.value = 'loading'
    void load()
  }

  const confirmTaken = useAction(async () => {
    const { id: orderId, isBack } = query.value
    const reply = await post(`${orders.value}/userConfirmOrderSelfTakeFinish`, { orderId })
    if (!success(reply)) return
    showToast('操作成功')
    if (!isSecond.value) await new Promise((resolve) => setTimeout(resolve, 1000))
    if (!isSecond.value && isBack)
      await replacePage('/pageshome/pages/other/loanSlipDetails', { id: orderId })
    else await backPage()
  })

  return {
    query,
    isSecond,
    state,
    retry,
    warehouseDetail,
    orderFetchType,
    orderListWithoutSmart,
    orderList,
    orderHaveSmart,
    writeOff,
    doors,
    modalshow,
    confirmTaken,
  }
}
