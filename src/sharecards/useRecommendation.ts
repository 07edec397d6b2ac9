import { reactive, ref } from 'vue'
import { createdOnce } from '@/foundation/async/createdOnce'
import { useAction } from '@/foundation/async/useAction'
import { getData, postJson, success } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { fitted } from '@/foundation/textLimit'
import { showToast } from '@/runtime/overlays'
import { gradeOf, type Recommendation, type SavedRecommendation } from './records'

/** Writing a recommendation on the book's card; it is saved as the reader's review of the title. */
export function useRecommendation(record: () => Recommendation, saved: (saved: SavedRecommendation) => void) {
  const isWriteBookPreview = ref(false)
  const previewParams = reactive({ starselect: -1, comment: '' })
  const recommendList = ref<string[]>([])
  /** A card shows little text, but a review that was written elsewhere stays whole. */
  const longest = ref(200)

  async function edit() {
    previewParams.starselect = gradeOf(record())
    previewParams.comment = record().comment ?? ''
    longest.value = Math.max(200, previewParams.comment.length)
    isWriteBookPreview.value = true
    const phrases = rowsOf(await getData<{ context?: string | null }[]>('/client/shareRecommendation/query'))
    if (phrases) recommendList.value = phrases.flatMap(({ context }) => context || [])
  }

  function append(phrase: string) {
    previewParams.comment = fitted(previewParams.comment + phrase, longest.value)
  }

  const add = createdOnce((review: object) => postJson<{ id?: string }>('/client/bookReviews/add', review))

  const save = useAction(async () => {
    const { starselect, comment } = previewParams
    if (starselect < 0) return showToast('您还未评分')
    if (!comment.trim()) return showToast('请填写推荐语')
    const known = record()
    const fields = { categoryId: known.categoryId, rating: 2 + 2 * starselect, comment }
    const reply = await (known.id
      ? postJson<{ id?: string }>('/client/bookReviews/update', { ...fields, id: known.id })
      : add(fields))
    // The host would copy a late answer into the record of whatever the card shows by now.
    if (!success(reply) || record().categoryId !== known.categoryId || record().id !== known.id) return
    saved({ starselect, comment, id: reply.data?.id ?? known.id ?? undefined })
    isWriteBookPreview.value = false
  })

  return { isWriteBookPreview, previewParams, recommendList, longest, edit, append, save }
}
