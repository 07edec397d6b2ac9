import { computed, onBeforeUnmount, ref, type Ref } from 'vue'
import { showToast } from '@/runtime/overlays'
import { postJson, success } from '../request'
import { useAction } from '../async/useAction'
import { isMobile } from '../place/addressRules'

const wait = 60

/** The 60-second resend countdown and its button label. */
export function useCodeWait({ first = wait - 1, suffix = 's后重发...' } = {}) {
  const left = ref(0)
  const label = computed(() => (left.value ? `${left.value}${suffix}` : '获取验证码'))
  let timer: ReturnType<typeof setInterval> | undefined

  function start() {
    stop()
    // Uses wall-clock time, because timers are suspended while the user reads the SMS in another app.
    const end = Date.now() + wait * 1000
    left.value = first
    timer = setInterval(() => {
      left.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (!left.value) clearInterval(timer)
    }, 1000)
  }
  function stop() {
    clearInterval(timer)
    left.value = 0
  }
  onBeforeUnmount(() => clearInterval(timer))

  return { left, label, start, stop }
}

/** Has an SMS code sent to a phone number, at most once a minute. */
export function useSmsCode(
  phone: Ref<string>,
  { left, label, start } = useCodeWait(),
  sentText = '已发送验证码请注意查收',
) {
  const send = useAction(async () => {
    if (!isMobile(phone.value)) return showToast('请填写11位正确的手机号')
    if (left.value) return
    const reply = await postJson('/client/shortMessage/sendShortMessage', { type: 1, mobile: phone.value })
    if (!success(reply)) return
    showToast(sentText)
    start()
  })

  return { left, label, send }
}
