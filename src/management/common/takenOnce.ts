import { isLost, isRefused, needsLogin, success, type Reply } from '@/foundation/request'

/**
 * Wraps a request that the server takes only once, so that a lost answer doesn't leave the keeper with refusals of what
 * is done already. After one, `hasArrived` reads whether it is. Where nothing tells, the next refusal gives 'perhaps':
 * the keeper goes on without hearing of a success, and the next page shows how things stand. Undefined after a failure.
 */
export function takenOnce<Given extends unknown[]>(
  send: (...given: Given) => Promise<Reply>,
  hasArrived?: (...given: Given) => Promise<boolean>,
) {
  let unanswered = false
  return async (...given: Given): Promise<'taken' | 'perhaps' | undefined> => {
    const reply = await send(...given)
    unanswered ||= isLost(reply)
    if (!success(reply)) {
      if (!unanswered || needsLogin(reply)) return
      if (!hasArrived) return isRefused(reply) ? 'perhaps' : undefined
      if (!(await hasArrived(...given))) return
    }
    unanswered = false
    return 'taken'
  }
}
