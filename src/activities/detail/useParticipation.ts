import { computed, ref, shallowRef } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import type { ModalContent } from '@/foundation/components/pageModal.vue'
import { requireLogin } from '@/foundation/navigation/openLoggedIn'
import { getData, postJson, success } from '@/foundation/request'
import { hideLoading, showToast } from '@/runtime/overlays'
import { isOver } from '../shared/activity'
import { isRegistrationIn } from '../shared/activityRegistration'
import { hasPaid } from '../signUp/signForm'
import { tips, type TipsContent } from '../signUp/tips'
import type { ActivityDetail } from './useActivityDetail'

const questions: Record<'place' | 'wait', ModalContent> = {
  place: {
    title: '放弃名额',
    text: '机会来之不易',
    text2: '是否确认放弃名额',
    cancelText: '返回',
    confirmText: '放弃名额',
  },
  wait: {
    title: '取消候补报名',
    text: '不在等等吗,还有机会哦～',
    cancelText: '返回',
    confirmText: '确认取消',
  },
}

/** The viewer's ways into an activity and out of it, with the dialogs that they open. */
export function useParticipation(
  { activeInfo, own, people, status, getActiveDetail }: ActivityDetail,
  openForm: () => unknown,
) {
  const showRegistered = ref(false)
  const showTipsDialog = ref(false)
  const tipsContent = shallowRef<TipsContent>(tips.absent)
  const modalshow = ref(false)
  const modulecon = shallowRef<ModalContent>(questions.wait)
  const cancelDialog = ref(false)
  /** Said before a paid registration is given up. */
  const refundNote = computed(() =>
    activeInfo.value && own.value && hasPaid(activeInfo.value, own.value) ? '报名费将原路退回' : '',
  )

  function showTips(content: TipsContent) {
    tipsContent.value = content
    showTipsDialog.value = true
  }

  function showForm() {
    showRegistered.value = false
    openForm()
  }

  const signUp = useAction(async () => {
    if (!requireLogin() || !activeInfo.value) return
    const { id, warehouseCode } = activeInfo.value
    const reply = await getData<number>('/client/activityRegistration/getAbsenceCountInRecentMonth', {
      activityId: id,
      warehouseCode: warehouseCode || undefined,
    })
    if (!success(reply)) return
    if (Number(reply.data) > 0) showTips(tips.absent)
    else showForm()
  })

  function closeTipsDialog() {
    if (tipsContent.value === tips.absent) showForm()
  }

  function refreshDetail(onWaitList: boolean) {
    showTips(onWaitList ? tips.waiting : tips.registered)
    hideLoading()
    void getActiveDetail()
  }

  async function read() {
    const isRead = (await getActiveDetail()) && people.value === 'read'
    return isRead ? { registration: own.value, status: status.value } : undefined
  }
  type Standing = NonNullable<Awaited<ReturnType<typeof read>>>

  const cancelling = {
    send: (cancelReason: string) =>
      postJson('/client/activityRegistration/cancelActivity', { id: own.value?.id ?? '', cancelReason }),
    read,
    // The registrations for an activity that is over aren't listed either.
    isDone: ({ registration, status: now }: Standing) => !registration && !isOver(now),
  }
  const leaveWaitList = recordStep({ ...cancelling, done: () => showToast('取消候补报名成功') })
  const confirmPlace = recordStep({
    send: () => postJson('/client/activityRegistration/confirmWaitSuccess', { id: own.value?.id }),
    read,
    isDone: ({ registration }) => isRegistrationIn(registration, 'registered'),
    done: () => showToast('确认出席成功'),
  })

  /** Confirming and giving up exclude each other, and the buttons rest until the new state is shown. */
  const change = useAction((step: () => Promise<boolean>) => requireLogin() && step())
  const signUpWaitSuccess = () => change(confirmPlace)

  function askToGiveUp(what: keyof typeof questions) {
    if (!requireLogin()) return
    const { text2 } = questions[what]
    modulecon.value = { ...questions[what], text2: [text2, refundNote.value].filter(Boolean).join('\n') }
    modalshow.value = true
  }

  function modalBtn(button: 'cancel' | 'confirm') {
    if (button === 'confirm') void change(() => leaveWaitList(''))
  }

  function giveUpSignUp() {
    if (!requireLogin()) return
    showRegistered.value = false
    cancelDialog.value = true
  }

  return {
    showRegistered,
    showTipsDialog,
    tipsContent,
    modalshow,
    modulecon,
    cancelDialog,
    refundNote,
    changing: change.busy,
    signUp,
    closeTipsDialog,
    refreshDetail,
    signUpWaitSuccess,
    askToGiveUp,
    modalBtn,
    giveUpSignUp,
    cancelling,
  }
}
