import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { parseRecord } from '@/foundation/format/json'
import { codeRecord } from '@/foundation/share/codeRecord'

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
    const answer = await newest(codeRecord<{ params: string | null }>(scene).then((record) => ({ record })))
    if (!answer) return
    if (!answer.record) return void (failed.value = true)
    params.value = readParams(answer.record.params)
    emptyStatus.value = !params.value
    return params.value
  }

  return { params, emptyStatus, failed, lookUp }
}
