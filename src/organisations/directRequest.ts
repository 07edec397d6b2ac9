import { authorization, encodeFields, parseReply, success, type Fields } from '@/foundation/request'
import { settings } from '@/foundation/settings'
import { fetchWithin } from '@/phone/network'

/**
 * A request without the region and organisation fields and without toasts. Resolves with `data`, if there is any;
 * rejects with an error whose message can be shown.
 */
export async function directRequest<T>(
  path: string,
  fields: Fields = {},
  { method = 'GET', failure = '操作失败，请重试' }: { method?: 'GET' | 'POST'; failure?: string } = {},
): Promise<T | undefined> {
  const query = method === 'GET' ? encodeFields(fields) : ''
  const response = await fetchWithin(20_000, settings.api + path + (query && `?${query}`), {
    method,
    headers: { ...authorization(), 'Content-Type': 'application/json' },
    body: method === 'GET' ? undefined : JSON.stringify(fields),
  }).catch(() => {
    throw new Error('网络异常，请重试')
  })
  const reply = await response
    .text()
    .then(parseReply<T>)
    .catch(() => undefined)
  if (response.status === 200 && reply && success(reply)) return reply.data ?? undefined
  throw new Error(reply?.resultDes || failure)
}
