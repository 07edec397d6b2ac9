import { computed, ref, shallowRef } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { pavilionDetail } from '@/foundation/records/pavilions'
import { getData, success } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { useWriteOffCode } from '@/foundation/writeOff/useWriteOffCode'
import { getStorage, setStorage } from '@/phone/storage'
import { showModal, showToast, type ModalOptions } from '@/runtime/overlays'
import { onLoad, pageStack, usePage } from '@/runtime/pages'
import { daysAfter, useDeadline } from '../useDeadline'
import {
  daysToFetch,
  isReturnIn,
  orderReturnDetail,
  orderReturnItems,
  type OrderReturn,
  type OrderReturnItem,
} from './orderReturn'

/** A retrieve order with its pavilion, its copies and, while it waits, its code and deadline. */
export function useRetrieveOrder() {
  const page = usePage()
  const orderId = page.query.id ?? ''
  const order = shallowRef<OrderReturn>()
  const failed = ref(false)
  const pavilion = shallowRef<Pavilion>()
  const pavilionState = ref<'loading' | 'failed' | 'ready'>('loading')
  const items = shallowRef<OrderReturnItem[]>()
  const itemsFailed = ref(false)

  const otherScans = () => (getStorage('scannedRetrievals') ?? []).filter((id) => id !== orderId)
  const wasScanned = () => !!getStorage('scannedRetrievals')?.includes(orderId)
  const writeOff = useWriteOffCode(() => setStorage('scannedRetrievals', [...otherScans(), orderId]))

  const waiting = computed(() => isReturnIn(order.value, 'waiting'))
  const scanned = computed(() => writeOff.verifyStatus.value === 'scanned')
  const deadline = computed(() => (waiting.value ? daysAfter(order.value?.orderTime, daysToFetch) : NaN))
  const timeLeft = useDeadline(() => deadline.value, load)

  async function loadPavilion() {
    if (!pavilion.value) pavilionState.value = 'loading'
    const reply = await pavilionDetail(order.value?.warehouseCode)
    if (success(reply)) pavilion.value = reply.data ?? {}
    pavilionState.value = pavilion.value ? 'ready' : 'failed'
  }

  async function loadItems() {
    itemsFailed.value = false
    items.value = rowsOf(await orderReturnItems(orderId)) ?? items.value
    itemsFailed.value = !items.value
  }

  /** Shows the order as it is. While it waits its code stays: the keeper may just be scanning it. */
  async function read() {
    const record = (await orderReturnDetail(orderId)).data
    if (!record || !pageStack.includes(page)) return
    order.value = record
    void loadPavilion()
    void loadItems()
    if (waiting.value) return record
    writeOff.stopCode()
    setStorage('scannedRetrievals', otherScans())
    return record
  }

  async function load() {
    failed.value = false
    writeOff.stopCode()
    if (!(await read())) {
      order.value = undefined
      failed.value = true
    } else if (waiting.value && wasScanned()) writeOff.verifyStatus.value = 'scanned'
    else if (waiting.value) void writeOff.makeCode({ orderId, orderType: 3 })
  }
  onLoad(load)

  const ending = (path: string, state: 'done' | 'cancelled', text: string) =>
    recordStep({
      send: () => underway(getData(path, { orderId })),
      read,
      isDone: (now) => isReturnIn(now, state),
      isFinal: true,
      done(reply) {
        showToast(text)
        return reply && wait(1000)
      },
    })
  const take = ending('/client/orderReturn/userConfirmOrderSelfTakeFinish', 'done', '取回成功')
  const giveUp = ending('/client/orderReturn/cancel', 'cancelled', '取消订单成功')

  /** Both buttons rest until the order has been read again. */
  const end = useAction(
    async (question: ModalOptions, step: typeof take) =>
      (await showModal({ title: '提示', ...question })) && step(),
  )

  function confirm() {
    if (!scanned.value) return showToast('请先核销二维码')
    return end({ content: '请确认已经拿走取回图书', cancelText: '继续取书' }, take)
  }

  const cancel = () => end({ content: '确定取消订单?' }, giveUp)

  return {
    order,
    failed,
    load,
    pavilion,
    pavilionState,
    loadPavilion,
    items,
    itemsFailed,
    loadItems,
    waiting,
    scanned,
    deadline,
    timeLeft,
    writeOff,
    confirm,
    cancel,
  }
}
