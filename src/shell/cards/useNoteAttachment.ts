import { ref } from 'vue'
import { openDownload } from '@/foundation/device/phoneServices'
import { imgHttp } from '@/foundation/format/images'
import { fixed } from '@/foundation/money'
import { requireLogin } from '@/foundation/navigation/openLoggedIn'
import { isNewSum } from '@/foundation/pay/newSum'
import { payOrder } from '@/foundation/pay/payments'
import { usePayment } from '@/foundation/pay/usePayment'
import { authorization, getData, isAnswered, postJson, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { useAction } from '@/foundation/async/useAction'
import type { BookNote, OrderNote } from '@/knowledge/shared/bookNote'
import type { FixedFee } from '@/payment/fixedFee'
import { getStorage } from '@/phone/storage'
import { hideToast, showToast } from '@/runtime/overlays'
import { wait } from '@/foundation/async/wait'
import { isFileFree } from './knowledgeCards'

/**
 * Brings the attachment of a note to the phone; one that costs something is bought first, through a pay sheet:
 *
 *   <card-pay v-if="attachment.transfee.value" v-model:visible="attachment.paying.value" ... />
 *
 * A price that has changed goes into the row of the list; a page that reads the note by itself gives `refresh`.
 */
export function useNoteAttachment(refresh?: () => unknown) {
  /** What the pay sheet asks for, and whether it is open. */
  const transfee = ref<FixedFee & { orderId: string }>()
  const paying = ref(false)
  let wanted: BookNote | undefined
  const payment = usePayment()

  const download = useAction(async (note: BookNote) => {
    if (!requireLogin()) return
    if (isFileFree(note) || note.userId === getStorage('userId')) return fetchFile(note)
    const state = await purchaseState(note)
    if (!state) return
    if (state === 'paid') return fetchFile(note)

    const now = await getData<BookNote>('/client/bookNote/detail', { id: note.id })
    if (!isAnswered(now)) return
    // Refused, the note is sold at the price shown.
    if (!success(now)) hideToast()
    const shown = fixed(note.downloadAmount)
    note.downloadAmount = now.data?.downloadAmount ?? note.downloadAmount
    if (isNewSum(shown, fixed(note.downloadAmount))) return refresh?.()

    const order = await postJson<{ needPay?: 'Y' | 'N'; orderId?: string }>('/client/orderNote/add', {
      id: note.id,
    })
    if (!success(order)) return
    if (order.data?.needPay !== 'Y') return fetchFile(note)
    const { orderId } = order.data
    if (!orderId) return showToast('购买失败')
    wanted = note
    transfee.value = { orderId, title: '笔记资料', couponGroupFee: note.downloadAmount }
    paying.value = true
  })

  function pay(row: number) {
    const note = wanted
    if (!note) return
    return payment.pay({
      // Each download makes a new order, so the note names the purchase.
      key: `note:${note.id}`,
      place: '“我的知识”右上角的订单',
      state: () => purchaseState(note),
      row,
      request: ({ payMethod }) => payOrder('payNote', { orderId: transfee.value?.orderId, payMethod }),
      sheet: paying,
      waitForResult: true,
      async paid() {
        showToast('购买成功')
        await wait(500)
        await fetchFile(note)
      },
      failed: () => showToast('购买失败'),
    })
  }

  return { transfee, paying, download, pay }
}

/** The query lists paid orders only. */
async function purchaseState({ id: noteId }: BookNote) {
  const reply = await getData<Rows<OrderNote>>('/client/orderNote/query', { noteId })
  if (!success(reply)) return undefined
  return rowsOf(reply)?.length ? 'paid' : 'due'
}

function fetchFile(note: BookNote) {
  const fileId = note.fileId ?? ''
  return openDownload({
    url: imgHttp() + encodeURIComponent(fileId),
    headers: authorization(),
    // Two notes may carry files of the same name.
    folder: fileId,
    name: note.fileName || fileId,
  })
}
