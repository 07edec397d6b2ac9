import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { isLost, post, success, type Reply } from '@/foundation/request'
import { showModal, showToast } from '@/runtime/overlays'
import { onShow, openPage, topPage, usePage } from '@/runtime/pages'
import { warehouseDetail } from '../../common/bookWarehouse'
import { startShelving } from '../../common/startShelving'
import { printShareLabels } from '../../labels/labelBatch'
import { keeperShare } from '../keeperShare'
import { nextSteps, type CardShare, type Step } from './nextSteps'

const childrensPavilion = 2

/** One share order, read again on every return, and the steps that move it on. */
export function useShareCard() {
  const page = usePage()
  const { rowId = '', warehouseCode = '' } = page.query
  const info = shallowRef<CardShare>()
  const failed = ref(false)
  const newest = latest()
  let pavilion: Promise<Pavilion | undefined> | undefined

  async function load() {
    failed.value = false
    const answer = await newest(keeperShare(rowId).then((share) => ({ share })))
    if (!answer) return
    failed.value = !answer.share
    if (!answer.share) return
    info.value = answer.share
    pavilion = warehouseDetail(warehouseCode)
  }
  onShow(load)

  /** Without an answer the step may have been taken all the same; the order tells. */
  async function settle(reply: Reply) {
    if (success(reply)) showToast('操作成功', { icon: 'success', duration: 500 })
    if (success(reply) || isLost(reply)) await load()
  }

  async function receive() {
    if (!(await showModal({ title: '用户送达', content: '请确认用户已送达图书' }))) return
    await settle(await post('/client/applet/bookShare/receivedBook', { shareId: rowId }))
  }

  const asksReason = ref(false)
  const remark = ref('')
  const reportMissing = useAction(async () => {
    if (!remark.value) return showToast('请输入用户未送达原因', { duration: 1000 })
    const fields = { shareId: rowId, unReceivedReason: remark.value }
    const reply = await post('/client/applet/bookShare/unReceivedBook', fields)
    asksReason.value &&= !success(reply)
    await settle(reply)
    asksReason.value &&= nextSteps(info.value).includes('missing')
    if (!asksReason.value) remark.value = ''
  })

  const openCheck = () =>
    openPage('/pagesmanagement/shareVerification/shareVerificationDetail', { rowId, warehouseCode })

  /** Waits for the pavilion's class: a children's pavilion must not skip the split of the books. */
  async function beginCheck() {
    const known = (await pavilion) ?? (await (pavilion = warehouseDetail(warehouseCode)))
    if (!known || topPage() !== page) return
    if (Number(known.warehouseClassType) !== childrensPavilion) return openCheck()
    return openPage('/pagesmanagement/shareVerification/verificationCheck', {
      rowId,
      warehouseCode,
      shareBookNo: info.value?.shareBookNo,
    })
  }

  const steps: Record<Step, () => unknown> = {
    missing: () => (asksReason.value = true),
    receive,
    check: beginCheck,
    revise: openCheck,
    audit: openCheck,
    label: () => printShareLabels(rowId, { printTitle: '' }),
    shelve: () => startShelving(rowId, warehouseCode),
  }
  const take = useAction((step: Step) => steps[step]())

  return { info, failed, load, take, asksReason, remark, reportMissing }
}
