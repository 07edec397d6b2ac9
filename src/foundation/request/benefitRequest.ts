import type { ReadingBenefit } from '@/campaigns/shared/readingBenefit'
import { fetchWithin } from '@/phone/network'
import { getStorage } from '@/phone/storage'
import { asker, goOnFor } from '@/runtime/asker'
import { networkFailure } from '@/runtime/networkFailure'
import { openPage, topPage } from '@/runtime/pages'
import { queryText } from '@/runtime/routeTable'
import { settings } from '../settings'
import { authorization, missingLogin, parseReply, success, type Reply } from './index'

/**
 * A request without region, organisation and toasts. Resolves with the reply's data; rejects with an
 * error whose message can be shown. With `redirect`, a missing login opens the login page.
 */
export async function benefitRequest<T = ReadingBenefit>(
  op: 'welcome' | 'status' | 'claim',
  data = {},
  method: 'GET' | 'POST' = 'GET',
  redirect = true,
) {
  const own = asker()
  const fields = queryText(data)
  const query = method === 'GET' && fields ? `?${fields}` : ''
  const response = await fetchWithin(15_000, `${settings.api}/client/readingBenefit/${op}${query}`, {
    method,
    headers: {
      ...(getStorage('token') ? authorization() : { Authorization: '' }),
      'Content-Type': 'application/x-www-form-urlencoded',
    },
    body: method === 'GET' ? undefined : fields,
  }).catch(() => {
    throw new Error(networkFailure)
  })
  const reply: (Reply<T> & { resultDesc?: string; resultMsg?: string }) | undefined = await response
    .text()
    .then(parseReply<T>)
    .catch(() => undefined)
  goOnFor(own)
  if (response.status === 200 && success(reply)) return reply.data ?? undefined
  if (reply?.resultCode === missingLogin.resultCode && redirect) {
    if (topPage()?.route !== 'pages/index/login') void openPage('/pages/index/login', { scene: 0 })
    throw new Error('请登录后重试')
  }
  const message = reply?.resultDes || reply?.resultDesc || reply?.resultMsg || '请稍后重试'
  throw Object.assign(new Error(message), { code: reply?.resultCode })
}
