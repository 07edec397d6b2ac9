import { ref } from 'vue'
import { postJson, success } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import { useCodeWait, useSmsCode } from '@/foundation/login/useSmsCode'
import { showToast } from '@/runtime/overlays'
import { emailDomains, type AccessSettings } from '../shared/warehouseAccess/warehouseAccess'
import { useApplying } from './useApplying'

/** The registration at a members-only pavilion or an organisation. What was typed stays for the next opening. */
export function useJoinForm({ plainRemark = false } = {}) {
  /** By the account's own number, by another one, or by e-mail. */
  const dialog = ref<'own' | 'other' | 'email'>('own')
  const warehouseCode = ref('')
  /** Set when the organisation itself is joined. */
  let organizeId = ''
  const settings = ref<AccessSettings>({})
  const ownMobile = ref('')
  const dataphone = ref('')
  const datacode = ref('')
  const emailPrefix = ref('')
  const emailSuffix = ref('')
  const emailSuffixArray = ref<string[]>([])
  const emailCode = ref('')
  /** The remark. */
  const tkinfotest = ref('')

  const codeWait = useCodeWait()
  const clickVerifyButton = useSmsCode(dataphone, codeWait).send

  function begin(code: string, rules: AccessSettings, by: 'phone' | 'email', mobile: string) {
    warehouseCode.value = code
    organizeId = ''
    settings.value = rules
    ownMobile.value = mobile
    emailSuffixArray.value = emailDomains(rules.emailFormatContext)
    if (!emailSuffixArray.value.includes(emailSuffix.value))
      emailSuffix.value = emailSuffixArray.value[0] ?? ''
    dialog.value = by === 'email' ? 'email' : mobile ? 'own' : 'other'
  }

  function beginOrganize(id: string, rules: AccessSettings, by: 'phone' | 'email', mobile: string) {
    begin('', rules, by, mobile)
    organizeId = id
    emailPrefix.value = emailCode.value = ''
  }

  const email = () => emailPrefix.value.trim() + emailSuffix.value

  const clickVerifyEmailButton = useAction(async () => {
    if (codeWait.left.value) return
    if (!emailPrefix.value.trim()) return showToast('请先输入邮箱', { duration: 1000 })
    codeWait.start()
    const reply = await postJson('/client/sendEmail/sendEmailByCardExpireTime', { email: email() })
    if (success(reply)) showToast('已发送验证码请注意查收')
    else codeWait.stop()
  })

  /** What is missing for an application, if anything. */
  function missing() {
    if (dialog.value === 'other') {
      if (!dataphone.value) return '请验证手机号码'
      if (!datacode.value) return '请输入验证码'
    }
    if (dialog.value === 'email') {
      if (!emailPrefix.value.trim()) return '请输入邮箱前缀'
      if (!emailCode.value) return '请填写正确的验证码'
    }
    if (settings.value.verifyFormatContext && !tkinfotest.value.trim()) return '请根据管理员要求填写备注'
  }

  const send = useApplying()

  /** `then` goes on once the application has arrived; otherwise the reason is toasted. */
  function apply(then: () => unknown) {
    const fault = missing()
    if (fault) return showToast(fault)
    const byEmail = dialog.value === 'email'
    const contact = byEmail ? email() : dialog.value === 'own' ? ownMobile.value : dataphone.value
    const note = settings.value.verifyFormatContext ? tkinfotest.value.trim() : ''
    const remark = plainRemark && !note ? contact : `${contact}（${note}）`
    // The account's own number needs no code.
    const phoneCode = dialog.value === 'own' ? '' : datacode.value
    if (organizeId) {
      const proof = byEmail
        ? { email: contact, emailVerifyCode: emailCode.value }
        : { phone: contact, phoneVerifyCode: phoneCode }
      return send({ remark, organizeId, ...proof }, then)
    }
    const proof = byEmail ? { email: contact, emailCode: emailCode.value } : { phone: contact, phoneCode }
    return send({ remark, warehouseCode: warehouseCode.value, ...proof }, then)
  }

  return {
    dialog,
    warehouseCode,
    settings,
    ownMobile,
    dataphone,
    datacode,
    emailPrefix,
    emailSuffix,
    emailSuffixArray,
    emailCode,
    tkinfotest,
    verifyMessage: codeWait.label,
    waiting: codeWait.left,
    begin,
    beginOrganize,
    clickVerifyButton,
    clickVerifyEmailButton,
    apply,
  }
}

export type JoinForm = ReturnType<typeof useJoinForm>
