import { recordStep, type Step } from '@/foundation/async/recordStep'
import { needsLogin, success } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'
import { replyOf } from '../../directRequest'

interface DirectStep<Given extends unknown[], Shown> extends Omit<Step<Given, Shown>, 'send'> {
  /** Rejects with an error whose message can be shown. */
  send: (...given: Given) => Promise<unknown>
}

/** `recordStep` over `directRequest`. */
export const directStep = <Given extends unknown[], Shown>({ send, ...step }: DirectStep<Given, Shown>) =>
  recordStep({
    ...step,
    async send(...given: Given) {
      const reply = await replyOf(send(...given))
      if (!success(reply) && !needsLogin(reply)) showToast(reply.resultDes ?? '')
      return reply
    },
  })
