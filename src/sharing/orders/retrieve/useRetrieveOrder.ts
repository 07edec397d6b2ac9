import { computed, ref, shallowRef } from 'vue'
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
  const scanned = computed(() => writeOff.verifyStatus.value === 1)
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

  async function load() {
    failed.value = false
    writeOff.stopCode()
    order.value = (await orderReturnDetail(orderId)).data ?? undefined
    if (!pageStack.includes(page)) return
    if (!order.value) return void (failed.value = true)
    void loadPavilion()
    void loadItems()
    if (!waiting.value) setStorage('scannedRetrievals', otherScans())
    else if (wasScanned()) writeOff.verifyStatus.value = 1
    else void writeOff.makeCode({ orderId, orderType: 3 })
  }
  onLoad(load)

  /** Both buttons rest until the order has been read again. */
  const end = useAction(async (question: ModalOptions, path: string, done: string) => {
    if (!(await showModal({ title: '提示', ...question }))) return
    if (!success(await underway(getData(path, { orderId })))) return
    showToast(done)
    await wait(1000)
    if (pageStack.includes(page)) await load()
  })

  function confirm() {
    if (!scanned.value) return showToast('请先核销二维码')
    const question = { content: '请确认已经拿走取回图书', cancelText: '继续取书' }
    return end(question, '/client/orderReturn/userConfirmOrderSelfTakeFinish', '取回成功')
  }

  const cancel = () => end({ content: '确定取消订单?' }, '/client/orderReturn/cancel', '取消订单成功')

  return {
    ...{ order, failed, load, pavilion, pavilionState, loadPavilion, items, itemsFailed, loadItems },
    ...{ waiting, scanned, deadline, timeLeft, writeOff, confirm, cancel },
  }
}
