import type { AppleUser } from '../signIn'
import { phoneAccess } from './phoneAccess'
import { askWechat, isCancel } from './wechat'

export async function wechatSignIn(): Promise<{ code: string } | { error: string }> {
  try {
    const { code } = await askWechat((wechat) => wechat.auth({ scope: 'snsapi_userinfo' }))
    return code ? { code } : { error: '微信授权未返回登录凭证' }
  } catch (error) {
    return { error: isCancel(error) ? 'cancel' : (error as Error).message }
  }
}

export async function appleSignIn(): Promise<AppleUser | undefined> {
  try {
    const { user, identityToken } = await phoneAccess.signInWithApple()
    return { openid: user, identityToken }
  } catch {
    return undefined
  }
}
