import {
  authorization,
  encodeFields,
  needsLogin,
  parseReply,
  success,
  tellRefusal,
  type Fields,
  type Reply,
} from '@/foundation/request'
import { settings } from '@/foundation/settings'
import { fetchWithin } from '@/phone/network'
import { asker, goOnFor, type Asker } from '@/runtime/asker'

interface Options {
  method?: 'GET' | 'POST'
  /** The message of a refusal that brings none. */
  failure?: string
  /** The operators' API takes reads as forms and may answer with any 2xx status. */
  operator?: boolean
}

const operatorFailure = '请求失败，请重试'

export const messageOf = (error: unknown) => (error instanceof Error && error.message) || operatorFailure

/** The error that the caller shows. Who has tapped and has to log in is led there. */
export function refusalOf(reply: Reply | undefined, failure: string, own?: Asker) {
  if (!needsLogin(reply)) return new Error(reply?.resultDes || failure)
  tellRefusal(reply!, own)
  return new Error('请登录后重试')
}

/**
 * A request without the region and organisation fields and without toasts. Resolves with `data`, if there is any;
 * rejects with an error whose message can be shown.
 */
export async function directRequest<T>(
  path: string,
  fields: Fields = {},
  { method = 'GET', operator, failure = operator ? operatorFailure : '操作失败，请重试' }: Options = {},
): Promise<T | undefined> {
  const own = asker()
  const query = method === 'GET' ? encodeFields(fields) : ''
  const type = operator && method === 'GET' ? 'application/x-www-form-urlencoded' : 'application/json'
  const response = await fetchWithin(20_000, settings.api + path + (query && `?${query}`), {
    method,
    headers: { ...authorization(), 'Content-Type': type },
    body: method === 'GET' ? undefined : JSON.stringify(fields),
  }).catch(() => {
    throw new Error('网络异常，请重试')
  })
  const reply = await response
    .text()
    .then(parseReply<T>)
    .catch(() => undefined)
  const answered = operator ? response.ok : response.status === 200
  goOnFor(own)
  if (answered && reply && success(reply)) return reply.data ?? undefined
  throw refusalOf(reply, failure, own)
}
