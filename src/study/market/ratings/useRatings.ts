import { computed, ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { usePagedList } from '@/foundation/async/usePagedList'
import { useRecord } from '@/foundation/async/useRecord'
import { isLoggedIn } from '@/foundation/login/loginState'
import type { Amount } from '@/foundation/money'
import { getData, loginCodes, success, type Reply, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { getMyStudy } from '../../shared/personalBookstore'
import { mapReview, mapSummary, type RatingSummary, type ReviewRow, type StudyReview } from './studyReview'

/** The summary and the reviews of a study; without an id, of the user's own. */
export function useRatings(bookstoreId: string) {
  const loginRequired = ref(!isLoggedIn())
  const ownStudyFailed = ref(false)

  function needsLogin(reply?: Reply) {
    if (loginCodes.includes(reply?.resultCode ?? '')) loginRequired.value = true
    return loginRequired.value
  }

  const list = usePagedList<ReviewRow>(
    async (pageNum, pageSize) => {
      const reply = await getData<Rows<StudyReview> & { pages?: Amount }>(
        '/client/personalBookstore/review/list',
        { bookstoreId, pageNum, pageSize },
        'wutip',
      )
      if (needsLogin(reply) || !success(reply)) return
      const hasNextPage = pageNum < Number(reply.data?.pages)
      return { ...reply, data: { list: rowsIn(reply.data).map(mapReview), hasNextPage } }
    },
    { pageSize: 20 },
  )

  const summary = useRecord(async (): Promise<RatingSummary | undefined> => {
    const reply = await getData<RatingSummary>(
      '/client/personalBookstore/review/summary',
      { bookstoreId },
      'wutip',
    )
    if (needsLogin(reply) || !success(reply)) return
    const bookstoreName = reply.data?.bookstoreName || summary.record.value?.bookstoreName
    return { ...reply.data, bookstoreName }
  })
  const rating = computed(() => mapSummary(summary.record.value ?? {}))

  const newestStudy = latest()
  async function loadOwnBookstore() {
    ownStudyFailed.value = false
    const reply = await newestStudy(getMyStudy())
    if (!reply || needsLogin(reply)) return
    bookstoreId = (success(reply) && reply.data?.id) || ''
    ownStudyFailed.value = !bookstoreId
  }

  async function load() {
    loginRequired.value = !isLoggedIn()
    if (!loginRequired.value && !bookstoreId) await loadOwnBookstore()
    if (!loginRequired.value && bookstoreId) await Promise.all([summary.load(), list.reload()])
  }

  return {
    loginRequired,
    ownStudyFailed,
    summary: summary.record,
    awaitsSummary: summary.loading,
    rating,
    list,
    load,
  }
}
