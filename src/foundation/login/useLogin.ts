import { ref } from 'vue'
import { appleSignIn, wechatSignIn } from '@/phone/signIn'
import { systemInfo } from '@/phone/system'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import type { LoginQuery } from './afterLogin'
import { handOverIdentity } from './appleIdentity'
import { loadBenefitWelcome } from './benefitWelcome'
import { login, loginTypes, type Identity, type LoginType } from './loginRecord'
import { store } from '../store'
import { useAction } from '../async/useAction'
import { useLoginPage } from './useLoginPage'

/** What can be done on the login page: log in by phone and code, by WeChat or by Apple. */
export function useLogin(query: Partial<LoginQuery>) {
  const leave = useLoginPage()
  const agreed = ref(false)
  const askingAgreement = ref(false)
  const [, iosVersion] = /^iOS (\d+)/.exec(systemInfo().system) ?? []
  const withApple = Number(iosVersion) >= 13
  const byPhone = ref(withApple || query.from === 'selfhelp')

  function hasAgreed() {
    if (!agreed.value) showToast('请先同意以上条款', { duration: 2000 })
    return agreed.value
  }

  async function enter(loginType: LoginType, identity: Identity) {
    const result = await login(loginType, identity)
    if (result === 'in') void loadBenefitWelcome()
    return result
  }

  const phoneLogin = useAction(async (accounts: string, authData: string) => {
    if (hasAgreed() && (await enter(loginTypes.phone, { accounts, authData })) === 'in') await leave()
  })

  /** Asks the user to accept the terms if needed; accepting continues the login. */
  function wechatLogin() {
    if (agreed.value) void agreeAndLogin()
    else askingAgreement.value = true
  }

  const agreeAndLogin = useAction(async () => {
    askingAgreement.value = false
    agreed.value = true
    if (!store.weixinInstall) return
    const answer = await wechatSignIn()
    if ('error' in answer) return explain(answer.error)
    if ((await enter(loginTypes.wechat, { accounts: answer.code })) === 'in') await leave()
  })

  function explain(reason: string) {
    if (/卓易通|不支持微信登录/.test(reason)) {
      byPhone.value = true
      showToast('当前环境暂不支持微信登录，请使用手机号登录')
    } else if (!/cancel|取消/i.test(reason)) showToast('微信授权未完成，请重试或使用手机号登录')
  }

  const appleLogin = useAction(async () => {
    if (!hasAgreed()) return
    const user = await appleSignIn()
    if (!user?.openid) return
    showLoading('登录中...')
    const result = await enter(loginTypes.apple, { identifyToken: user.identityToken })
    hideLoading()
    if (result === 'in') await leave()
    if (result === 'unbound') {
      handOverIdentity(user.identityToken)
      await openPage('/pageshome/pages/other/bindPhone', { openId: user.openid })
    }
  })

  return { agreed, askingAgreement, byPhone, withApple, phoneLogin, wechatLogin, agreeAndLogin, appleLogin }
}
