import { ref, shallowRef } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { entrySaved } from '@/foundation/navigation/back'
import { useUnsaved } from '@/foundation/navigation/useUnsaved'
import { encodeFields, getData, postJson, success } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { showToast } from '@/runtime/overlays'
import { usePage } from '@/runtime/pages'
import { uploadPhotos, type StudyPhoto } from '../../common/studyPhotos'
import { getMyStudy } from '../../shared/personalBookstore'
import { appealStatusOf, shownViolation, type StudyAppeal, type StudyViolation } from './studyViolation'

export function useRoomStatus(askedId?: string) {
  const page = usePage()
  const roomName = ref('个人书房')
  /** Both are undefined until they have been read, and empty records when there is none. */
  const violation = shallowRef<StudyViolation>()
  const latestAppeal = shallowRef<StudyAppeal>()
  const appealStatus = ref<ReturnType<typeof appealStatusOf>>('')
  const appealText = ref('')
  const evidenceImages = ref<StudyPhoto[]>([])
  useUnsaved(() => [appealText.value, evidenceImages.value])

  async function loadName() {
    const reply = await getMyStudy()
    if (success(reply)) roomName.value = reply.data?.bookstoreName || '个人书房'
  }

  /** Resolves with the state of the latest appeal, empty without one, unless that can't be read. */
  async function loadAppeals(violationId: StudyViolation['id']) {
    const appeals = rowsOf(
      await getData<StudyAppeal[]>('/client/personalBookstore/risk/appeals', { violationId }, 'wutip'),
    )
    if (!appeals && latestAppeal.value) return
    latestAppeal.value = appeals?.[0] ?? {}
    appealStatus.value = appealStatusOf(latestAppeal.value)
    return appeals && appealStatus.value
  }

  const loadViolations = useAction(async () => {
    const violations = rowsOf(
      await getData<StudyViolation[]>('/client/personalBookstore/risk/violations', {}, 'wutip'),
    )
    if (!violations) return
    violation.value = shownViolation(violations, askedId)
    if (violation.value.id) await loadAppeals(violation.value.id)
  })

  const appeal = recordStep({
    send: (fields: { violationId: StudyViolation['id']; content: string; evidenceImageIds: string }) =>
      postJson<StudyAppeal>(
        `/client/personalBookstore/risk/appeal?${encodeFields(fields)}`,
        {},
        'organizeNo',
      ),
    read: ({ violationId }) => loadAppeals(violationId),
    isDone: (status) => status === 'submitted' || status === 'approved',
    done(reply) {
      entrySaved(page)
      if (reply) {
        latestAppeal.value = reply.data || {}
        appealStatus.value = 'submitted'
      }
      showToast('申诉已提交', { icon: 'success' })
    },
    tooLate: () => entrySaved(page),
  })

  const submitAppeal = useAction(async () => {
    const content = appealText.value.trim()
    if (!content) return showToast('请填写申诉说明')
    const violationId = violation.value?.id
    if (!violationId) return
    const ids = await uploadPhotos(evidenceImages.value, '凭证上传失败')
    if (ids) await appeal({ violationId, content, evidenceImageIds: JSON.stringify(ids) })
  })

  return {
    roomName,
    violation,
    latestAppeal,
    appealStatus,
    appealText,
    evidenceImages,
    loadName,
    loadViolations,
    submitAppeal,
  }
}
