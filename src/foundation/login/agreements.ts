import { setStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'
import { settings } from '../settings'

const documents = {
  terms: { name: '服务条款', path: '/clause/clause.html' },
  privacy: { name: '隐私政策', path: '/policy/policy.html' },
  sharing: { name: '共享协议', path: '/shareAgreement/shareAgreement.html' },
}

/** Shows the terms, the privacy policy or the sharing agreement. */
export function openAgreement(kind: keyof typeof documents) {
  const { name, path } = documents[kind]
  return openWebPage(settings.agreementHost + path, name)
}

/** Shows a page of the web inside the app. */
export function openWebPage(address: string, name: string) {
  setStorage('url', address)
  return openPage('/pageshome/pages/loginRules/serviceAgreement', { name })
}
