import { openPanel } from '@/runtime/overlays'
import type { AppleUser } from '../signIn'
import PeoplePanel from './peoplePanel.vue'

const choosePerson = (service: string) => openPanel<string>(PeoplePanel, { service })

/** The code names the person: the same one is the same user at the local server. */
export async function wechatSignIn(): Promise<{ code: string } | { error: string }> {
  const person = await choosePerson('微信登录')
  return person ? { code: `wechat-${person}` } : { error: 'cancel' }
}

export async function appleSignIn(): Promise<AppleUser | undefined> {
  const person = await choosePerson('通过 Apple 登录')
  return person ? { openid: `apple-${person}`, identityToken: `apple-${person}` } : undefined
}
