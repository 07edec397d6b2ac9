import { isAnswered, success, type Reply } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'

/** The server has answered and told nothing: it refuses, or agrees without data. */
export const isUntold = (reply?: Reply) => isAnswered(reply) && !(success(reply) && reply.data)

/** What is on sale, read again before it is paid for: as it was shown, where the server doesn't tell. */
export const offeredNow = <T>(reply: Reply<T[]>, shown?: NonNullable<T>[]) =>
  shown && isUntold(reply) ? shown : rowsOf(reply)
