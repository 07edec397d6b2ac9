import { computed, reactive, ref, shallowRef } from 'vue'
import type { BookWarehouse } from '@/foundation/records/bookWarehouse'
import { latest } from '@/foundation/async/latest'
import { displayCode } from '@/foundation/format/latticeCode'
import { getData, post } from '@/foundation/request'
import { store } from '@/foundation/store'
import type { FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { getStorage, removeStorage } from '@/phone/storage'
import { onLoad, openPage, usePage } from '@/runtime/pages'
import type { LoanOrderItem } from '../shared/loanOrderItem'
import { door, findLattices, hasDoors, type LatticeGroup } from '../shared/lock/latticeGroups'
import { useDoors } from '../shared/lock/useDoors'
import type { OrderLoan, ReturnBookList } from '../shared/orderLoan'
import { useWriteOffCode } from '@/foundation/writeOff/useWriteOffCode'
import { places } from './returnPlace'
import { returnGroup, useReturnPavilion } from './useReturnPavilion'

type HandOver = Pick<ReturnBookList, 'warehouseCode' | 'collectType'>

function readHandOver(returnData?: string): HandOver | undefined {
  try {
    if (returnData) return JSON.parse(returnData) as HandOver
  } catch {
    // A damaged address: what lies in storage is the same.
  }
  return getStorage<HandOver>('returnBookList')
}

/**
 * The way of books to a pavilion, as far as it is the same for a borrowed book that goes back and for one that its
 * owner shares: where to put them, what the pavilion wants to see before, and the doors there.
 */
export function useReturningBooks() {
  const { query } = usePage()
  const isShare = query.from === 'share'
  const orderId = query.id ?? ''

  const pavilion = useReturnPavilion(isShare)
  const { warehouseCode, warehouseCodeTemp, scData, zhinenData, place } = pavilion
  const returnCollectType = ref<OrderLoan['collectType']>(1)
  const returnOrderFetchType = ref(1)
  const isOpenTongJieTongHuan = ref(false)
  const overDetail = shallowRef<FeeCalculateDetail>()
  const isOverdue = computed(() => !!overDetail.value && overDetail.value.needPay !== 'N')

  const bookList = shallowRef<LoanOrderItem[]>()
  const orderList = ref<LatticeGroup[]>([])
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const newest = latest()

  const writeOff = useWriteOffCode()
  /** Nobody has to scan anything first. */
  const free = computed(() => returnOrderFetchType.value !== 2 || writeOff.verifyStatus.value === 1)

  const intoOwnLattices = computed(() => place.value?.type === places.whereTheyStood)
  const placeDoors = computed((): LatticeGroup[] => {
    const { latticeCode, smartLockId } = zhinenData.value ?? {}
    if (!latticeCode || !smartLockId) return []
    const bookLatticeIdLast = displayCode(latticeCode)
    const group = { bookLatticeId: latticeCode, bookLatticeIdLast, smartLockId, children: [] }
    return [reactive({ ...group, isOpenDoor: door.closed })]
  })
  const doorsHere = computed(() => (intoOwnLattices.value ? orderList.value : placeDoors.value))
  const hasDoor = computed(() => hasDoors(doorsHere.value))
  const doors = useDoors(doorsHere)
  /** Books that lie behind a door can't be there before it was opened. */
  const doorsFirst = computed(
    () =>
      hasDoor.value &&
      !doors.isOpenSmartLock &&
      (!intoOwnLattices.value || Number(scData.value?.smartCabinetType) === 1),
  )

  onLoad(() => {
    if (!store.loginStatus) void openPage('/pages/index/login')
    if (isShare) {
      warehouseCode.value = query.warehouseCode ?? ''
      return
    }
    removeStorage('warseAddress')
    take(readHandOver(query.returnData))
  })

  function take(handOver?: HandOver) {
    if (!handOver) return false
    warehouseCode.value = warehouseCodeTemp.value = handOver.warehouseCode
    returnCollectType.value = handOver.collectType
    return true
  }

  async function load() {
    const isKnown = isShare || warehouseCodeTemp.value || take(await readOrder())
    const known = isKnown && (await newest(Promise.all([pavilion.locate(), isShare || readLoan()])))
    if (known === undefined) return
    if (known && known.every(Boolean)) state.value = 'ready'
    else if (state.value !== 'ready' || !scData.value) state.value = 'failed'
  }

  async function readOrder() {
    return (await getData<OrderLoan>('/client/orderLoan/detail', { orderId }))?.data
  }

  /** What the lending pavilion wants, whichever takes the books; true when all that is needed is known. */
  async function readLoan() {
    const lending = { warehouseCode: warehouseCodeTemp.value }
    const [setting, group, fee, books] = await Promise.all([
      getData<BookWarehouse | null>('/client/bookWarehouse/detail', lending),
      returnGroup(lending.warehouseCode),
      post<FeeCalculateDetail | null>('/client/orderLoan/returnFeeCalculate', { orderId }),
      readBooks(),
    ])
    if (group) isOpenTongJieTongHuan.value = Number(group.total) >= 2
    if (fee) overDetail.value = fee.data ?? undefined
    if (!setting) return false
    returnOrderFetchType.value = Number(setting.data?.returnOrderFetchType ?? 1)
    if (returnOrderFetchType.value === 2) {
      const { warehouseCode: returnWarehouseCode } = lending
      void writeOff.makeCode({ orderId, orderType: 1, orderFetchType: 2, returnWarehouseCode })
    }
    return books
  }

  async function readBooks() {
    if (bookList.value) return true
    const items = await getData<LoanOrderItem[]>('/client/orderLoan/items', { orderId })
    if (!items) return false
    const lattices = await findLattices(items.data)
    if (!lattices) return false
    orderList.value = lattices
    bookList.value = items.data
    return true
  }

  function retry() {
    state.value = 'loading'
    void load()
  }

  /** Lets the reader choose among the pavilions that take the books; the choice comes back through storage. */
  function choosePavilion() {
    doors.isOpenSmartLock = false
    const usergHouseIndex = warehouseCode.value === warehouseCodeTemp.value ? 0 : warehouseCode.value
    return openPage('/pagesmy/pages/other/warehouse', {
      isReturnBack: 1,
      usergHouseIndex,
      tongJieTongHuanCode: warehouseCodeTemp.value,
    })
  }

  return {
    query,
    isShare,
    /** What the reader says to have done with the books. */
    done: isShare ? '送达' : '放入',
    state,
    load,
    retry,
    scData,
    zhinenData,
    place,
    returnCollectType,
    returnOrderFetchType,
    isOpenTongJieTongHuan,
    choosePavilion,
    overDetail,
    isOverdue,
    bookList,
    orderList,
    intoOwnLattices,
    writeOff,
    free,
    doors,
    doorsHere,
    hasDoor,
    doorsFirst,
  }
}

export type ReturningBooks = ReturnType<typeof useReturningBooks>
