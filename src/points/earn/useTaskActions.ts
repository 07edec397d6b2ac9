import { ref } from 'vue'
import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import type { Amount } from '@/foundation/money'
import { getData, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { openPage } from '@/runtime/pages'
import { publishKinds, type PublishKind } from '@/shell/publish/publishKinds'
import { sharePoints } from '../shared/sharePoints'
import { taskTypes, type PointsTask } from './pointsTask'

export const openClockIn = () => openPage('/pagesclock/pages/readClock')
export const openMall = () => openPage('/pages/index/index', { state: 2 })

/** The kinds of content that count for the publishing task. */
export const rewardedKinds = publishKinds.filter(({ title }) =>
  ['笔记', '书评', '书摘', '打卡'].includes(title),
)

/** The figures of the invitation poster; undefined as soon as one request fails. */
async function posterFigures() {
  const home = await getData<Record<string, Amount>>('/client/userHome/query')
  if (!success(home)) return
  const total = await getData<Record<string, Amount>>('/client/bookShare/total')
  if (!success(total)) return
  const income = await getData<Amount>('/client/userFinance/financeHistorySUM', { type: 'sr', status: 1 })
  if (!success(income)) return
  const { environmentProtectionPoint, shareNo, loanNo } = home.data ?? {}
  const { myBookShareTimes } = total.data ?? {}
  return { environmentProtectionPoint, shareNo, loanNo, myBookShareTimes, money: income.data }
}

/** Leads from a task to where it is done. `shared` runs when a share made here counts. */
export function useTaskActions(shared: () => unknown) {
  const optionsPicker = ref(false)

  async function invite() {
    if (!store.loginStatus) return openPage('/pages/index/login')
    const figures = await underway(posterFigures())
    if (figures) await openPage('/pagesmy/pages/other/recommend', { canvasInfo: JSON.stringify(figures) })
  }

  const actions: Record<string, () => unknown> = {
    [taskTypes.clockIn]: openClockIn,
    [taskTypes.share]: () => sharePoints('分享邀请有礼，好友点击解锁积分', shared),
    [taskTypes.invite]: invite,
    [taskTypes.publish]: () => (optionsPicker.value = !optionsPicker.value),
    [taskTypes.browse]: openMall,
  }
  const onTaskAction = useAction(({ taskType }: PointsTask) => actions[taskType ?? '']?.())

  function publish(kind: PublishKind) {
    optionsPicker.value = false
    if (kind.page) void openPage(kind.page)
  }

  return { optionsPicker, onTaskAction, publish }
}
