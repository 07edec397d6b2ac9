import { authorization, encodeFields, success, type Fields, type Reply } from '@/foundation/request'
import { settings } from '@/foundation/settings'
import { fetchWithin } from '@/phone/network'

/**
 * A request outside region and organisation, of which the caller tells the outcome: resolves with `data`, rejects
 * with an error whose message can be shown.
 */
export async function directRequest<T>(
  path: string,
  fields: Fields = {},
  { method = 'GET', failure = '操作失败，请重试' }: { method?: 'GET' | 'POST'; failure?: string } = {},
): Promise<T> {
  const query = method === 'GET' ? encodeFields(fields) : ''
  const response = await fetchWithin(20_000, settings.api + path + (query && `?${query}`), {
    method,
    headers: { ...authorization(), 'Content-Type': 'application/json' },
    body: method === 'GET' ? undefined : JSON.stringify(fields),
  }).catch(() => {
    throw new Error('网络异常，请重试')
  })
  const reply = (await response.json().catch(() => undefined)) as Reply<T> | undefined
  if (response.status === 200 && reply && success(reply)) return reply.data
  throw new Error(reply?.resultDes || failure)
}
