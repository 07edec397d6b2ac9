import { computed, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { queryPayResult, resultPending } from '@/foundation/pay/payments'
import { pageStack, usePage } from '@/runtime/pages'
import type { ResultOutcome, ResultStep } from './resultFrame.vue'

/** What a result page says and offers for one outcome. */
interface ResultView {
  heading: string
  text?: string
  steps: ResultStep[]
}

const outcomes: Record<string, ResultOutcome> = { 0: 'pending', 1: 'success', 2: 'failed' }
const patience = 30_000

/**
 * The state of a result page: the `payStatus` that its opener knew (0 unpaid, 1 paid, 2 failed), or that of a WeChat
 * trade, which is polled for half a minute. `view` holds the properties of `<result-frame>`: the page's own for the
 * outcome, else a neutral one with the steps `meanwhile`.
 */
export function usePayStatus(
  { tradeNo, payStatus }: { tradeNo?: string; payStatus?: string | number },
  views: MaybeRefOrGetter<Partial<Record<ResultOutcome, ResultView>>>,
  meanwhile: ResultStep[],
  polling?: { pollsOn?: boolean; /** The outcome of a poll that ends without one. */ undecided?: 'pending' },
) {
  const page = usePage()
  const outcome = ref<ResultOutcome | undefined>(tradeNo ? undefined : outcomes[payStatus ?? ''])

  const poll = useAction(async () => {
    if (!tradeNo) return
    const result = await queryPayResult(tradeNo, () => pageStack.includes(page), patience, polling)
    if (result !== 'INITIAL') outcome.value = result === 'SUCCESS' ? 'success' : 'failed'
    else outcome.value = polling?.undecided
  })
  if (tradeNo) void poll()

  const view = computed((): ResultView & { outcome?: ResultOutcome } => {
    const known = outcome.value && toValue(views)[outcome.value]
    if (known) return { ...known, outcome: outcome.value }
    if (poll.busy.value) return { heading: '查询结果中', steps: meanwhile }
    // Never worded as a failure: the money may have left.
    const again = tradeNo ? [{ name: '重新查询', go: poll }] : []
    return { heading: '暂未查到支付结果', text: resultPending, steps: [...meanwhile, ...again] }
  })

  return { outcome, view }
}
