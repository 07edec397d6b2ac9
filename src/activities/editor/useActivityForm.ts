import { reactive, ref } from 'vue'
import { createdOnce } from '@/foundation/async/createdOnce'
import { useAction } from '@/foundation/async/useAction'
import { useRecord } from '@/foundation/async/useRecord'
import { wait } from '@/foundation/async/wait'
import { entrySaved } from '@/foundation/navigation/back'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { dropsChanges, useUnsaved } from '@/foundation/navigation/useUnsaved'
import { activityBlockList } from '@/foundation/records/activityBlocks'
import { getData, postJson, success } from '@/foundation/request'
import type { Parameters } from '@/foundation/request/parameters'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { hideLoading, showLoading, showModal, showToast } from '@/runtime/overlays'
import { onLoad, onShow, openPage, pageStack, replacePage, usePage } from '@/runtime/pages'
import { activityApi, readOwnActivity } from '../shared/activity'
import { formOf, lateQuestion, publishFault, requestOf, type Mode } from './activityForm'

const detail = 'pagesmanagement/activity/activeDetail'

/** The form's record from loading to publishing. */
export function useActivityForm() {
  const page = usePage()
  const leave = useLeaving()
  const { id = '', warehouseCode = '', type } = page.query
  const mode: Mode = !id ? 'new' : type === 'copy' || type === 'draft' ? type : 'edit'

  const form = reactive(formOf())
  const { record: source, failed, load: read } = useRecord(() => readOwnActivity(id))
  const queryRegistrationCount = ref(0)
  const actRegistrationFeeCommissionRate = ref('')
  /** An editor has been opened. */
  const isEdit = ref(false)

  async function getDetail() {
    if (!(await read())) return
    Object.assign(form, formOf(source.value))
    takeIntroduction()
    if (mode !== 'edit') return
    const reply = await getData('/client/applet/activityWarehouse/queryRegistrationCount', { id })
    queryRegistrationCount.value = Number(reply.data) || 0
  }

  onLoad(async () => {
    // Left by a killed app, it would belong to another activity.
    if (!page.isReopened) removeStorage('activityIntroduction')
    if (id) void getDetail()
    const paras = 'actRegistrationFeeCommissionRate'
    const reply = await getData<Parameters>('/client/applet/parameter/query', { paras })
    actRegistrationFeeCommissionRate.value = String(reply.data?.[paras] ?? '')
  })

  function takeIntroduction() {
    // The record would replace it.
    if (id && !source.value) return
    const introduction = getStorage('activityIntroduction')
    // Later than the form's first state is noted: it counts as changed.
    if (introduction) setTimeout(() => (form.activityIntroduction = activityBlockList(introduction)))
    removeStorage('activityIntroduction')
  }
  onShow(takeIntroduction)

  function openIntroduction() {
    isEdit.value = true
    setStorage('activityIntroduction', form.activityIntroduction)
    void openPage('/pagesmanagement/activity/activityIntroduction')
  }

  const api = activityApi(warehouseCode ? 'pavilion' : 'user')
  const add = createdOnce((activity: object) => postJson<{ id?: string }>(`${api}/add`, activity))

  /** Busy until the page has left, so that nothing is created twice. */
  const save = useAction(async (asDraft: boolean) => {
    const fault = asDraft ? !form.activityName && '请输入活动名称' : publishFault(form)
    if (fault) return showToast(fault)
    const question = !asDraft && mode !== 'edit' && lateQuestion(form)
    if (question && !(await showModal({ title: '提示', content: question }))) return
    if (asDraft) showLoading('保存中')
    const updates = mode === 'draft' || mode === 'edit'
    const body = requestOf(form, { mode, asDraft, warehouseCode, source: source.value })
    // Already now: the answer may be lost, or come after the page was left.
    setStorage('updateActiveList', '1')
    const reply = await (updates ? postJson<{ id?: string }>(`${api}/update`, body) : add(body))
    hideLoading()
    if (!success(reply)) return
    // Who has left meanwhile may have read the list too early.
    setStorage('updateActiveList', '1')
    entrySaved(page)
    showToast(asDraft ? '保存成功' : '发布成功', { mask: true, duration: 1000 })
    await wait(1000)
    const savedId = reply.data?.id ?? (updates ? id : '')
    const below = pageStack[pageStack.indexOf(page) - 1]
    const cameFromIt = below?.route === detail && below.query.id === String(savedId)
    if (asDraft || !savedId || cameFromIt) await leave()
    else await replacePage(`/${detail}`, { id: savedId, warehouseCode })
  })

  async function dropsDraft() {
    const drops = await dropsChanges('是否保存修改的内容', save.busy, () => save(true))
    if (drops) setStorage('updateActiveList', '1')
    return drops
  }

  if (mode === 'draft') useUnsaved(() => source.value && [form, isEdit.value], dropsDraft)
  else useUnsaved(() => (mode === 'new' || source.value ? form : undefined))

  return {
    mode,
    form,
    source,
    failed,
    getDetail,
    isEdit,
    queryRegistrationCount,
    actRegistrationFeeCommissionRate,
    openIntroduction,
    save,
  }
}
