import { shallowRef } from 'vue'
import { recordingDetail, type BookCategoryRecording } from '@/foundation/audio/recording'
import { latest } from '@/foundation/async/latest'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { showGroupActivity, type GroupActivity, type ShownGroupActivity } from '@/shell/cards/groupActivity'
import type { Title } from '@/foundation/records/bookCategory'
import type { PageState } from './useBookPage'

/** What hangs on the title: its recording, its series, titles like it, and what belongs to its edition as a new book. */
export function useRelated(page: PageState) {
  const combination = shallowRef<Title[]>([])
  const recommendList = shallowRef<Title[]>([])
  /** The first offer only: the popup lists them all. */
  const groupList = shallowRef<ShownGroupActivity[]>([])

  const newestSeries = latest()
  async function sertesfun({ seriesName }: Title) {
    if (!seriesName || page.serieschuan) return
    const reply = await newestSeries(
      getData<Title[]>('/client/bookCategoryQuery/queryByBookCategoryVO', { seriesName, pageFlag: false }),
    )
    if (!success(reply)) return
    const canBeHad = ({ supportBorrowType, supportNewBook }: Title) =>
      Number(supportBorrowType) !== 2 || Number(supportNewBook) !== 2
    combination.value = (reply.data ?? []).filter(canBeHad)
  }

  const newestLike = latest()
  async function getRecommend({ classification1 }: Title) {
    if (page.findBooks) return
    const fields = { pageNum: 1, pageSize: 8, classification1, removeId: page.id, type: 1 }
    const reply = await newestLike(getData<Rows<Title>>('/client/bookCategoryQuery/queryByClass', fields))
    if (success(reply)) recommendList.value = rowsOf(reply) ?? []
  }

  const newestGroups = latest()
  async function groupbegin({ newBookId }: Title) {
    if (!newBookId) return
    const reply = await newestGroups(
      getData<Rows<GroupActivity>>('/client/groupActivity/queryGroupActivityByCategory', {
        pageNum: 1,
        pageSize: 1,
        newBookId,
      }),
    )
    if (success(reply)) groupList.value = (rowsOf(reply) ?? []).map((offer) => showGroupActivity(offer))
  }

  const listeningDetails = shallowRef<BookCategoryRecording>()
  async function getRecording() {
    if (!page.id || listeningDetails.value) return
    const reply = await recordingDetail(page.id)
    if (success(reply) && reply.data?.id) listeningDetails.value = reply.data
  }

  return {
    listeningDetails,
    getRecording,
    combination,
    recommendList,
    groupList,
    sertesfun,
    getRecommend,
    groupbegin,
  }
}
