import { computed, reactive, ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { useCodeWait } from '@/foundation/login/useSmsCode'
import { payRow, type PayOrderReply } from '@/foundation/pay/payments'
import { usePayment } from '@/foundation/pay/usePayment'
import { isSet } from '@/foundation/records/sparse'
import { isAnswered, needsLogin, postJson, success, type Reply } from '@/foundation/request'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { isFamily, type ActivityWarehouse } from '../shared/activity'
import {
  formFault,
  headCount,
  isPaid,
  needsOrder,
  newSignForm,
  phoneFault,
  registrationBody,
  registrationTypeOf,
} from './signForm'
import { currentOf, ownRegistrations, previewFee } from './signUpRequests'

export interface SignUpProps {
  activeInfo: ActivityWarehouse
  /** The activity is full: the sign-up goes to the waiting list. */
  isStandBy?: boolean
  inviterUserId?: string
}

interface Outcomes {
  registered: (onWaitList: boolean) => unknown
  /** It was refused, or nobody knows: the activity may have filled up, or the registration been made. */
  unsettled: () => unknown
}

/** The sign-up form: what is entered, its fee, and the way to a free or a paid registration. */
export function useSignUp(props: SignUpProps, { registered, unsettled }: Outcomes) {
  const showDialog = ref(false)
  const form = reactive(newSignForm())
  /** The account's own number is used, which needs no code. */
  const phoneBound = ref(false)
  const paid = computed(() => needsOrder(props.activeInfo))

  function open() {
    const mobile = getStorage('userMessage')?.mobile
    phoneBound.value = !!mobile
    if (mobile) form.contactPhone = String(mobile)
    form.contactPhoneCode = ''
    showDialog.value = true
    void addFeeCalculate()
  }

  function changePhone() {
    phoneBound.value = false
    form.contactPhone = ''
  }

  const codeWait = useCodeWait({ first: 60, suffix: 's' })

  async function getCode() {
    const mobile = form.contactPhone
    const fault = phoneFault(mobile)
    if (fault) return showToast(fault)
    if (codeWait.left.value) return
    codeWait.start()
    const reply = await postJson('/client/shortMessage/sendShortMessage', { type: 1, mobile })
    if (success(reply)) showToast('已发送验证码请注意查收')
  }

  const registrationFee = ref(0)
  /** "unpriced": the server has answered without a fee, and the one shown stays. */
  const feeState = ref<'asking' | 'known' | 'unpriced' | 'failed'>('asking')
  const newest = latest()

  async function addFeeCalculate() {
    const { activeInfo, isStandBy, inviterUserId = '' } = props
    if (!isPaid(activeInfo)) return
    feeState.value = 'asking'
    const asked = previewFee({
      activityId: activeInfo.id,
      registrationType: registrationTypeOf(isStandBy),
      ...headCount(activeInfo, form),
      ...(isFamily(activeInfo) && { inviterUserId }),
    })
    const reply = await newest(asked)
    if (!reply) return
    const fee = success(reply) ? reply.data?.buyActualFee : undefined
    if (isSet(fee)) registrationFee.value = Number(fee) || 0
    feeState.value = isSet(fee) ? 'known' : isAnswered(reply) ? 'unpriced' : 'failed'
  }

  /** What the server doesn't price can still be ordered: WeChat shows the sum before it is paid. */
  const awaitsFee = computed(() => paid.value && ['asking', 'failed'].includes(feeState.value))

  /** Back from the login, the form is there again as it was filled in. */
  function keepForm(reply: Reply) {
    if (needsLogin(reply)) showDialog.value = true
  }

  async function registerFree(body: object, onWaitList: boolean) {
    const path = onWaitList
      ? '/client/activityRegistration/registerForWaitList'
      : '/client/activityRegistration/registrationActivity'
    const reply = await postJson(path, body)
    keepForm(reply)
    if (success(reply)) registered(onWaitList)
    else unsettled()
  }

  const { pay } = usePayment()

  function registerPaid(body: object, onWaitList: boolean) {
    const activityId = props.activeInfo.id
    const costs = registrationFee.value > 0
    return pay({
      key: `activity:${activityId}`,
      place: '我的活动',
      row: payRow.wechat,
      title: costs ? '订单支付中' : '提交中',
      prepayOnly: true,
      waitForResult: true,
      // The last place may go, or the activity be cancelled, while WeChat is open.
      mayComeTooLate: true,
      async request({ payMethod }) {
        const order = await postJson<PayOrderReply & { orderId?: string }>(
          '/client/orderWarehouseActivity/add',
          { ...body, registrationType: registrationTypeOf(onWaitList) },
        )
        keepForm(order)
        if (!success(order) || (order.data?.needPay === 'N' && !costs)) return order
        return postJson('/client/orderWarehouseActivity/payOrder', {
          orderId: order.data?.orderId,
          payMethod,
        })
      },
      async state() {
        const own = await ownRegistrations(activityId)
        return own && (currentOf(own) ? 'paid' : 'due')
      },
      async paid(tradeNo) {
        showToast(tradeNo ? '支付成功' : '报名成功')
        await wait(500)
        registered(onWaitList)
      },
      refused: unsettled,
      unknown: unsettled,
    })
  }

  const submit = useAction(async () => {
    if (awaitsFee.value || !showDialog.value) return
    const fault = formFault(props.activeInfo, form, !phoneBound.value)
    if (fault) return showToast(fault)
    showDialog.value = false
    const body = registrationBody(props.activeInfo, form, props.inviterUserId ?? '')
    await (paid.value ? registerPaid : registerFree)(body, !!props.isStandBy)
  })

  return {
    showDialog,
    form,
    phoneBound,
    paid,
    registrationFee,
    feeState,
    awaitsFee,
    codeWait,
    open,
    changePhone,
    getCode,
    addFeeCalculate,
    submit,
  }
}
