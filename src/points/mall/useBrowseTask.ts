import { ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { post } from '@/foundation/request'
import { store } from '@/foundation/store'
import { onHide, usePage } from '@/runtime/pages'
import { queryTasks, taskOfType, taskTypes } from '../earn/pointsTask'

/** Rewards a look at a product once a day. Leaving the page stops the count-down. */
export function useBrowseTask() {
  const page = usePage()
  const counting = ref(false)
  const newest = latest()
  onHide(() => (counting.value = false))

  async function start() {
    if (!store.loginStatus) return
    const task = taskOfType(await newest(queryTasks()), taskTypes.browse)
    if (task && !task.todayFinished && page.visible) counting.value = true
  }

  function finish() {
    counting.value = false
    void post(`/client/userTaskProgress/complete?taskType=${taskTypes.browse}`, {}, 'wutip')
  }

  return { counting, start, finish }
}
