import {
  authorization,
  encodeFields,
  missingLogin,
  needsLogin,
  noReply,
  parseReply,
  success,
  tellRefusal,
  type Fields,
  type Reply,
} from '@/foundation/request'
import { settings } from '@/foundation/settings'
import { fetchWithin } from '@/phone/network'
import { asker, awaited, type Asker } from '@/runtime/asker'

interface Options {
  method?: 'GET' | 'POST'
  /** The message of a refusal that brings none. */
  failure?: string
  /** The operators' API takes reads as forms and may answer with any 2xx status. Its pages are closed to visitors. */
  operator?: boolean
}

const operatorFailure = '请求失败，请重试'

/** The answer is lost, or the login is missing. Every other error is a refusal. */
class Unanswered extends Error {
  constructor(
    readonly reply: Reply<never>,
    message = reply.resultDes,
  ) {
    super(message)
  }
}

export const messageOf = (error: unknown) => (error instanceof Error && error.message) || operatorFailure

/** What became of a request that rejects, for what takes replies. The message of a refusal is its `resultDes`. */
export const replyOf = <T>(request: Promise<T>): Promise<Reply<T>> =>
  request.then(
    (data) => ({ resultCode: '000000', data }),
    (error: unknown) =>
      error instanceof Unanswered ? error.reply : { resultCode: '999999', resultDes: messageOf(error) },
  )

/** The error that the caller shows. Who has to log in is led there: who has tapped, or opened a closed page. */
export function refusalOf(reply: Reply | undefined, failure: string, own?: Asker, isClosed = false) {
  if (!needsLogin(reply)) return new Error(reply?.resultDes || failure)
  tellRefusal(reply!, own, isClosed ? 'postJson' : 'getData')
  return new Unanswered(missingLogin, '请登录后重试')
}

/**
 * A request without the region and organisation fields and without toasts. Resolves with `data`, if there is any;
 * rejects with an error whose message can be shown. `replyOf` tells a lost answer from a refusal.
 */
export const directRequest = <T>(path: string, fields: Fields = {}, options: Options = {}) =>
  awaited(request<T>(path, fields, options))

async function request<T>(
  path: string,
  fields: Fields,
  { method = 'GET', operator, failure = operator ? operatorFailure : '操作失败，请重试' }: Options,
): Promise<T | undefined> {
  const own = asker()
  const query = method === 'GET' ? encodeFields(fields) : ''
  const type = operator && method === 'GET' ? 'application/x-www-form-urlencoded' : 'application/json'
  // A change that is given up early is made again.
  const limit = method === 'GET' ? 20_000 : 60_000
  const response = await fetchWithin(limit, settings.api + path + (query && `?${query}`), {
    method,
    headers: { ...authorization(), 'Content-Type': type },
    body: method === 'GET' ? undefined : JSON.stringify(fields),
  }).catch(() => {
    throw new Unanswered(noReply)
  })
  const read = () =>
    response
      .text()
      .then(parseReply<T>)
      .catch(() => undefined)
  const reply: Reply<T> | undefined = response.status === 401 ? missingLogin : await read()
  const answered = operator ? response.ok : response.status === 200
  if (answered && reply && success(reply)) return reply.data ?? undefined
  // A gateway's page doesn't tell what the server has done.
  if (method === 'POST' && !reply?.resultCode) throw new Unanswered(noReply)
  throw refusalOf(reply, failure, own, operator)
}
