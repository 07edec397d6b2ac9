import { networkFailure } from '@/runtime/networkFailure'

/** What became of a request. Every request resolves with one: see `success`, `isLost` and `needsLogin`. */
export interface Reply<T = unknown> {
  resultCode: string
  resultDes?: string
  /** Null or missing at any time, also on a success. */
  data?: T | null
}

/** A page of rows; read them with `rowsOf`. `nextPage` is 0 or missing on the last page. */
export interface Rows<T> {
  list?: T[] | null
  total?: number | null
  nextPage?: number | null
  hasNextPage?: boolean | null
}

/** False for a refusal, a missing login and a lost answer, so `reply` may still be read after it. */
export const success = <R extends Reply>(
  reply: R | null | undefined,
): reply is R & { resultCode: '000000' } => reply?.resultCode === '000000'

/** What a request without an answer resolves with. */
export const noReply = { resultCode: 'NETWORK_ERROR', resultDes: networkFailure }

/** What an answer with the status 401 says, whatever else stands in it. */
export const missingLogin = { resultCode: '001001', resultDes: '未登录' }

/** The codes by which the server turns a visitor away. */
export const loginCodes: readonly string[] = [missingLogin.resultCode, '111001']

/** No answer came: what was to be changed may have been changed. */
export const isLost = (reply: Reply | undefined) => !reply || reply.resultCode === noReply.resultCode

/** The server takes the user for a visitor. Whoever waited for the answer has been led to the login. */
export const needsLogin = (reply: Reply | undefined) => reply?.resultDes === '未登录'

/** No region was chosen that the server serves: the region picker has opened. */
export const needsRegion = (reply: Reply | undefined) => reply?.resultCode === '101010'

/** What was asked has been done or refused. Otherwise the answer is lost, or the user has been led elsewhere first. */
export const isAnswered = <R extends Reply>(reply: R | undefined): reply is R =>
  !isLost(reply) && !needsLogin(reply) && !needsRegion(reply)

/** The server has a reason of its own, which `resultDes` tells. */
export const isRefused = (reply: Reply | undefined) => isAnswered(reply) && !success(reply)

/** Parses a response body. A numeric `resultCode` gets its six digits back, so callers compare strings only. */
export function parseReply<T = unknown>(body: string): Reply<T> {
  const reply = JSON.parse(body) as Reply<T>
  const code: unknown = reply?.resultCode
  if (typeof code === 'number') reply.resultCode = code < 0 ? String(code) : String(code).padStart(6, '0')
  if (reply?.resultDes === null) delete reply.resultDes
  return reply
}
