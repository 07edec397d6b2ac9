import { reactive, watch } from 'vue'
import { latest } from '@/foundation/async/latest'
import { get, getData, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { every } from '@/runtime/pages'
import { currentFreePlan, taskTimeLeft, type ActivityPlan, type FreePlan } from '../popups/activityPlan'
import {
  groupTimeLeft,
  showGroupActivity,
  type GroupActivity,
  type ShownGroupActivity,
} from '../cards/groupActivity'
import type { HomeContent } from './tabContents'

/** A title of which somebody has just shared a copy. */
interface NewShare {
  categoryId: string
  classification1?: string
  classification2?: string
  classification3?: string
  /** The name of its most specific category. */
  aname?: string
  [field: string]: unknown
}

/** What the shell loads for the contents of the home and the book-city tab. */
export interface HomeData {
  /** Not displayed; an empty list means that the home tab hasn't been loaded yet. */
  recommend: unknown[]
  newShare: NewShare[][]
  grouplist: ShownGroupActivity[]
  freeData: FreePlan | ''
}

/** The names of the categories, by id. */
async function categoryNames() {
  const reply = await get<{ id: string; classification: string }[]>('/client/bookClassification/query')
  const list = rowsOf(reply) ?? []
  return new Map(list.map(({ id, classification }) => [id, classification]))
}

/** `home` gives the content of the home tab while that tab is shown. */
export function useShellHomeData(home: () => HomeContent | undefined) {
  const homeData: HomeData = reactive({ recommend: [], newShare: [[]], grouplist: [], freeData: '' })
  const newestShares = latest()
  const newestPlan = latest()
  let nextShares: number | undefined = 1
  let taskRuns = false

  /** Loads all of it anew, or the home tab's own blocks; without `which` only what changes often. */
  function getHomeData(which?: 'all' | 'blocks') {
    if (which === 'all') {
      homeData.recommend = []
      void getRecommend()
      void getNewShareData(true)
      void getgroupActivity(true)
    }
    void getfreeActivity(which === 'all')
    reloadHome(which !== undefined)
  }

  let owed = false
  function reloadHome(all: boolean) {
    const content = home()
    owed = !content
    if (!content) return
    content.loadMessageUnread()
    content.clearInter()
    if (all) return void content.clearTouchStart6()
    content.getWarehouseList()
    content.getBorrowing()
  }
  // The lazy-loaded content may mount after a reload was requested.
  watch(home, () => owed && reloadHome(true))

  async function getRecommend() {
    const reply = await get<unknown[]>('/client/bookCategoryQuery/indexRecommend')
    homeData.recommend = rowsOf(reply) ?? []
  }

  /** The next page of the newest shared titles, or the first one again. */
  async function getNewShareData(fresh = false) {
    const pageNum = fresh ? 1 : nextShares
    if (!pageNum) return
    const asked = getData<Rows<NewShare>>('/client/bookCategoryQuery/newShare', { pageNum, pageSize: 16 })
    const reply = await newestShares(Promise.all([asked, categoryNames()]))
    const [page, names] = reply ?? []
    const titles = rowsOf(page)
    if (!titles || !names) return
    nextShares = page?.data?.nextPage ?? undefined
    for (const title of titles) {
      const id = title.classification3 || title.classification2 || title.classification1
      title.aname = id && names.get(id)
    }
    homeData.newShare = [[...(fresh ? [] : (homeData.newShare[0] ?? [])), ...titles]]
  }

  async function getfreeActivity(fresh = false) {
    taskRuns = false
    const asked = getData<ActivityPlan[]>('/client/activityPlan/activityFreeCenterQuery', { queryType: 1 })
    const reply = await newestPlan(asked)
    if (!success(reply)) return
    const plan = currentFreePlan(rowsOf(reply) ?? [])
    if (!plan) {
      if (fresh) homeData.freeData = ''
      return
    }
    homeData.freeData = plan
    taskRuns = plan.from !== 'xinshu' && showTaskTime()
  }

  /** True while the joined task has time left. */
  function showTaskTime() {
    const prize = homeData.freeData && homeData.freeData.activityPrizeBeanList[0]
    if (!prize || !prize.userJoinActivity) return false
    prize.end_time1 = taskTimeLeft(prize.userJoinActivity.endTime)
    return prize.end_time1.length > 1
  }

  async function getgroupActivity(fresh = false) {
    const asked = { pageSize: 100, queryType: 1 }
    const reply = await getData<Rows<GroupActivity>>('/client/groupActivity/query', asked)
    const list = rowsOf(reply) ?? []
    if (list.length || (success(reply) && fresh))
      homeData.grouplist = list.map((offer) => showGroupActivity(offer))
  }

  every(1000, () => {
    // New records, also when the text stays the same: the card must be drawn once more after the end.
    for (const [at, offer] of homeData.grouplist.entries())
      homeData.grouplist[at] = { ...offer, end_time1: groupTimeLeft(offer.groupEndTime) }
    if (!taskRuns) return
    taskRuns = showTaskTime()
    // Reload once when a running countdown expires; an already expired task must not cause a request loop.
    if (!taskRuns) setTimeout(getfreeActivity, 1000)
  })

  const stopTask = () => (taskRuns = false)
  return { homeData, getHomeData, getNewShareData, getfreeActivity, stopTask }
}
