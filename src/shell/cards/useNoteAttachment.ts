import { onBeforeUnmount, ref } from 'vue'
import { imgHttp } from '@/foundation/format/images'
import {
  payOrder,
  queryPayResult,
  resultPending,
  runPayment,
  type PayMethod,
} from '@/foundation/pay/payments'
import { authorization, getData, postJson, success, type Rows } from '@/foundation/request'
import { store } from '@/foundation/store'
import { useAction } from '@/foundation/async/useAction'
import type { BookNote, OrderNote } from '@/knowledge/shared/bookNote'
import type { FixedFee } from '@/payment/fixedFee'
import { downloadFile, openFile } from '@/phone/files'
import { getStorage } from '@/phone/storage'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/**
 * Brings the attachment of a note to the phone; one that costs something is bought first, through a pay sheet:
 *
 *   <card-pay v-if="attachment.transfee.value" v-model:visible="attachment.paying.value" ... />
 */
export function useNoteAttachment() {
  /** What the pay sheet asks for, and whether it is open. */
  const transfee = ref<FixedFee & { orderId: string }>()
  const paying = ref(false)
  let wanted: BookNote | undefined
  let onPage = true
  onBeforeUnmount(() => (onPage = false))

  const download = useAction(async (note: BookNote) => {
    if (!store.loginStatus) return void openPage('/pages/index/login')
    if (Number(note.paymentType) === 1 || note.userId === getStorage('userId')) return fetchFile(note)
    const bought = await getData<Rows<OrderNote>>('/client/orderNote/query', { noteId: note.id })
    if (!success(bought)) return
    if (bought.data.list.length) return fetchFile(note)

    const order = await postJson<{ needPay: 'Y' | 'N'; orderId: string }>('/client/orderNote/add', {
      id: note.id,
    })
    if (!success(order)) return
    if (order.data.needPay !== 'Y') return fetchFile(note)
    wanted = note
    transfee.value = {
      orderId: order.data.orderId,
      type: -1,
      title: '笔记资料',
      couponGroupFee: note.downloadAmount,
    }
    paying.value = true
  })

  /** Pays as the sheet says: row 0 from the balance, row 1 through WeChat. */
  const pay = useAction(async (row: number) => {
    const { orderId } = transfee.value!
    const { outcome, tradeNo = '' } = await runPayment(() =>
      payOrder('payNote', { orderId, payMethod: (2 - row) as PayMethod }),
    )
    if (outcome === 'refused') return
    paying.value = false
    if (outcome === 'cancelled') return
    if (outcome === 'paid') {
      showLoading('查询结果中')
      const result = await queryPayResult(tradeNo, () => onPage)
      hideLoading()
      if (result !== 'SUCCESS') return showToast(result === 'FAIL' ? '购买失败' : resultPending)
    }
    showToast('购买成功')
    await wait(500)
    await fetchFile(wanted!)
  })

  return { transfee, paying, download, pay }
}

async function fetchFile({ fileId = '', fileName = '' }: BookNote) {
  showLoading('正在下载')
  const { status, path } = await downloadFile({
    url: imgHttp() + encodeURIComponent(fileId),
    headers: authorization(),
    // Two notes may carry files of the same name.
    folder: fileId,
    name: fileName,
  })
  hideLoading()
  if (status !== 200 || !path) return showToast('下载失败，请稍后重试', { mask: true })
  showToast('下载成功', { duration: 3000, mask: true })
  await wait(1500)
  await openFile(path)
}
