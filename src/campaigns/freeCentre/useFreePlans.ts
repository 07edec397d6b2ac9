import { ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { wait } from '@/foundation/async/wait'
import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { every, onUnload } from '@/runtime/pages'
import { isTaskIn, taskTimeLeft, type ActivityPlan } from '@/shell/popups/activityPlan'
import { plansByKind, type FreePlans } from './freePlans'

interface Options {
  isOffered: (plan: ActivityPlan) => boolean
  /** Milliseconds between the response and its display. */
  delay?: number
  /** The only kind of interest; a response without it changes nothing. */
  only?: keyof FreePlans
  paused?: () => boolean
}

/** The plans of the free centre by kind, with the countdowns of their running tasks. */
export function useFreePlans({ isOffered, delay, only, paused }: Options) {
  const plans = ref<FreePlans>()
  const failed = ref(false)
  const newest = latest()
  /** Each task's end causes one reload, however long the server goes on reporting it as running. */
  const ended = new Set<unknown>()
  let reload: ReturnType<typeof setTimeout> | undefined

  async function read(queryType: number) {
    const reply = await getData<ActivityPlan[]>('/client/activityPlan/activityFreeCenterQuery', { queryType })
    const offered = rowsOf(reply)?.filter(isOffered)
    if (offered && delay) await wait(delay)
    return { offered }
  }

  async function load(queryType: 1 | 2 = 1) {
    failed.value = false
    const answer = await newest(read(queryType))
    if (!answer) return
    failed.value = !answer.offered
    const found = answer.offered && plansByKind(answer.offered)
    if (!found || (only && !found[only])) return
    plans.value = only ? { [only]: found[only] } : found
    tick()
  }

  function tick() {
    for (const plan of [plans.value?.shuxianbt, plans.value?.yueduq]) {
      const prize = plan?.activityPrizeBeanList[0]
      const task = prize?.userJoinActivity
      if (!task || !isTaskIn(task, 'collecting')) continue
      prize.end_time1 = taskTimeLeft(task.endTime)
      if (prize.end_time1.length > 1 || ended.has(task.id)) continue
      ended.add(task.id)
      clearTimeout(reload)
      reload = setTimeout(() => void load(), 1000)
    }
  }

  every(1000, () => paused?.() || tick())
  onUnload(() => {
    newest.drop()
    clearTimeout(reload)
  })

  return { plans, failed, load, tick }
}
