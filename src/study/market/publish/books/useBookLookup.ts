import { ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { getData, success } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { takeStorage } from '@/phone/storage'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { onShow, openPage, topPage, usePage } from '@/runtime/pages'
import { isValidIsbn, normalizeIsbn } from '../../../common/isbn'
import { studyPlatform } from '../../../common/studyPlatform'
import { candidateOf, type CatalogueRow, type StudyBook } from './bookEntry'

/** From an ISBN to a book: found in the catalogue, chosen among several, or added to it by the seller. */
export function useBookLookup(appendBook: (book: StudyBook, replace: boolean) => void) {
  const page = usePage()
  const candidates = ref<StudyBook[]>([])
  const candidatesVisible = ref(false)
  let initialIsbn = ''
  let replaces = false

  async function resolveIsbn(code: string, replace = false) {
    const isbnCode = normalizeIsbn(code)
    if (!isValidIsbn(isbnCode)) return showToast('识别错误，重新扫码')
    showLoading('查询中')
    const reply = await getData<CatalogueRow[]>(
      '/client/bookCategoryQuery/queryByBookCategoryVO',
      { isbnCode },
      'wutip',
    )
    hideLoading()
    if (topPage() !== page) return
    // Only a success without rows says that the catalogue lacks the book; after a failure it would be added twice.
    if (!success(reply)) return showToast(reply.resultDes || '网络异常，请重试')
    initialIsbn = isbnCode
    replaces = replace
    candidates.value = rowsIn(reply.data).map((row) => candidateOf(row, isbnCode))
    const [first, second] = candidates.value
    if (second) candidatesVisible.value = true
    else if (first) appendBook(first, replace)
    else await createBook()
  }

  function selectCandidate(book: StudyBook) {
    // The sheet takes taps while it slides away.
    if (candidatesVisible.value) appendBook(book, replaces)
    candidatesVisible.value = false
  }

  function createBook() {
    candidatesVisible.value = false
    return openPage('/pagesstudy/pages/createBook', { append: 1, isbn: initialIsbn })
  }

  const scanAdd = useAction(async () => {
    const { value } = await studyPlatform.scanCode()
    if (value) await resolveIsbn(value)
  })

  onShow(() => {
    const created = takeStorage('createdStudyBook')
    if (created) appendBook(created, replaces)
  })

  return { candidates, candidatesVisible, resolveIsbn, selectCandidate, createBook, scanAdd }
}
