import { recordStep, type Step } from '@/foundation/async/recordStep'
import { isLost } from '@/foundation/request'

/**
 * A `recordStep` for what another keeper may have done as well: the record speaks for this one only after a lost answer,
 * and isn't read after any other.
 */
export function keeperStep<Given extends unknown[], Shown, Data>({
  send,
  read,
  isDone,
  done,
}: Step<Given, Shown, Data>) {
  let unanswered = false
  return recordStep({
    async send(...given: Given) {
      const reply = await send(...given)
      unanswered = isLost(reply)
      return reply
    },
    async read(...given: Given) {
      if (!unanswered) return false
      const record = await read(...given)
      return record === undefined ? undefined : isDone(record, ...given)
    },
    isDone: (isTaken, ..._given: Given) => isTaken,
    done,
  })
}
