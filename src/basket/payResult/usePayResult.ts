import { computed, ref, shallowRef } from 'vue'
import type { BookWarehouse } from '@/foundation/records/bookWarehouse'
import { guanzhu } from '@/foundation/login/loginState'
import { allParameters } from '@/foundation/request/parameters'
import { queryPayResult } from '@/foundation/pay/payments'
import { getData, post, success, type Rows } from '@/foundation/request'
import { store } from '@/foundation/store'
import { useAction } from '@/foundation/async/useAction'
import type { LoanOrderItem } from '@/loans/shared/loanOrderItem'
import { useWriteOffCode } from '@/foundation/writeOff/useWriteOffCode'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { every, onHide, onShow, onUnload, usePage } from '@/runtime/pages'
import { loans, purchases, resultOf, type ResultOrder } from './orderResult'
import { readPaidOrder } from '@/loans/shared/paidOrder'

/** How long WeChat may take to confirm a payment before the order alone decides what is shown. */
const patience = 8000

/** What has become of the order whose payment led here. */
export function usePayResult() {
  const { query } = usePage()
  const isPurchase = query.booktype === '2'
  const kind = isPurchase ? purchases : loans
  const isScanBook = query.isScanBook === 'true'
  /** The purchase began with a copy that was scanned at its shelf. */
  const isSecondScanCode = !!getStorage('isSecondScanCode')
  const { orderId, isGroup } = readPaidOrder()
  // A checkout that shows again must not order a second time.
  store.SET_BORROW_STATUS({ key: 'settlementStatus', status: true })

  /** The order as the server has told it; nothing is claimed without it. */
  const condata = shallowRef<ResultOrder>()
  const bookItem = shallowRef<LoanOrderItem>()
  const orderFetchType = ref(1)
  const paid = ref(false)
  const payStatus = computed(() => condata.value && resultOf(kind, condata.value, paid.value))
  const isBooked = () => payStatus.value === 'success' && Number(condata.value?.status) !== 1

  const writeOff = useWriteOffCode()
  const { verifyStatus } = writeOff

  let here = true
  onUnload(() => (here = false))

  let payResult = query.tradeNo ? 'INITIAL' : ''
  const refresh = useAction(async () => {
    if (payResult === 'INITIAL') {
      const end = Date.now() + (condata.value ? 1 : patience)
      payResult = await queryPayResult(query.tradeNo!, () => here && Date.now() < end)
      paid.value = payResult === 'SUCCESS'
    }
    if (here) await readOrder()
  })
  onShow(refresh)
  // WeChat may have the money before the order hears of it.
  every(2000, () => {
    if (query.tradeNo && payResult !== 'FAIL' && Number(condata.value?.status) === 1) void refresh()
  })

  async function readOrder() {
    if (!orderId) return
    const reply = await getData<Rows<ResultOrder>>(`${kind.path}/query`, {
      [isGroup ? 'orderGroupId' : 'orderId']: orderId,
      queryType: isPurchase ? 1 : undefined,
    })
    const row = reply?.data?.list?.[0]
    if (!row) return
    if (resultOf(kind, row, paid.value) === 'success') await readAround(row)
    condata.value = row
    if (!isScanBook || !isBooked()) return
    void confirmTaken()
    if (Number(row.orderVerifyType) === 3) verifyStatus.value = 1
    if (orderFetchType.value === 2 && verifyStatus.value !== 1)
      void writeOff.makeCode({ orderId, orderType: kind.orderType, orderFetchType: 1 })
  }

  async function readAround({ warehouseCode }: ResultOrder) {
    const [pavilion, items] = await Promise.all([
      getData<BookWarehouse | null>('/client/bookWarehouse/detail', { warehouseCode }),
      isScanBook ? getData<LoanOrderItem[]>(`${kind.path}/items`, { orderId }) : undefined,
    ])
    if (pavilion?.data) orderFetchType.value = Number(pavilion.data.orderFetchType)
    if (items?.data) bookItem.value = items.data[0]
  }

  let confirmed = false
  /** Who has scanned a copy at its shelf holds it in hand. */
  async function confirmTaken() {
    if (confirmed) return
    confirmed = true
    const reply = await post(`${kind.path}/userConfirmOrderSelfTakeFinish`, { orderId }, 'wutip')
    confirmed = !!reply
    if (!success(reply)) return
    removeStorage('isSecondScanCode')
    setStorage('resetData', 'resetData')
  }

  onHide(() => {
    if (payStatus.value !== 'pending') removeStorage('isSecondScanCode')
  })

  /** Minutes until an unpaid order lapses, and hours in which books have to be fetched. */
  const daizf = ref('30')
  const brSelfTakeBufferDay = ref(0)
  void allParameters().then((parameters) => {
    daizf.value = parameters.blSettlementLockDuration || daizf.value
    brSelfTakeBufferDay.value = Number(parameters.brSelfTakeBufferDay) * 24
  })

  /** The reader follows the official account. */
  const guazhu = ref(true)
  void guanzhu().then((follows) => (guazhu.value = follows ?? true))

  return {
    query,
    kind,
    isPurchase,
    isScanBook,
    isSecondScanCode,
    orderId,
    isGroup,
    condata,
    bookItem,
    orderFetchType,
    payStatus,
    refresh,
    writeOff,
    daizf,
    brSelfTakeBufferDay,
    guazhu,
  }
}

export type PayResult = ReturnType<typeof usePayResult>
