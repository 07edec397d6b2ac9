import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { parseRecord } from '@/foundation/format/json'
import { getData, type Reply } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'

interface CodeParams {
  activityId: string
  inviterUserId: string
}

function readParams(text?: string | null): CodeParams | undefined {
  const { activityId, inviterUserId } = parseRecord<Partial<CodeParams>>(text) ?? {}
  if (activityId) return { activityId: String(activityId), inviterUserId: String(inviterUserId ?? '') }
}

/** What the scene of an activity's code stands for. No answer says nothing about the code, so it can be tried again. */
export function useCodeScene(scene = '') {
  const params = shallowRef<CodeParams>()
  /** The code has expired or never existed. */
  const emptyStatus = ref(false)
  const failed = ref(false)
  const newest = latest()

  async function lookUp() {
    if (emptyStatus.value) return
    failed.value = false
    const asked = getData('/client/WechatApplet/getShareQRCodeDate', { dataId: scene }, true)
    const answer = await newest(asked.then((record) => ({ record })))
    if (!answer) return
    // The record comes without an envelope; an envelope is a refusal.
    const record = answer.record as (Partial<Reply> & { params?: string | null }) | '' | undefined
    const refused = record && record.resultCode && record.resultCode !== '000000'
    if (refused && record.resultDes) showToast(record.resultDes, { duration: 2000 })
    if (record === undefined || refused) return void (failed.value = true)
    params.value = record ? readParams(record.params) : undefined
    emptyStatus.value = !params.value
    return params.value
  }

  return { params, emptyStatus, failed, lookUp }
}
