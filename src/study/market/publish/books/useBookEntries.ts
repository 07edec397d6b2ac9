import { computed, ref, watch, type Ref } from 'vue'
import { showModal, showToast } from '@/runtime/overlays'
import type { Pricing } from '../form/pricing'
import { applySuggestedPrice, entryOf, type BookEntry, type StudyBook } from './bookEntry'
import type { EntryState } from './pendingEntry'

/** The list of entered books, and the editor that opens on one of them. */
export function useBookEntries(state: EntryState, pricing: Readonly<Ref<Pricing>>) {
  const editorVisible = ref(false)
  const current = computed<BookEntry | undefined>(() => state.books[state.currentIndex])

  watch(pricing, () => state.books.forEach((entry) => applySuggestedPrice(entry, pricing.value)))

  const selectBook = (index: number) => (state.currentIndex = index)

  function openEditor(index: number) {
    selectBook(index)
    editorVisible.value = true
  }

  function appendBook(book: StudyBook, replace: boolean) {
    const entry = entryOf(book)
    applySuggestedPrice(entry, pricing.value)
    state.books = replace ? [entry] : [...state.books, entry]
    state.saleStep = false
    openEditor(state.books.length - 1)
  }

  async function removeBook(entry: BookEntry) {
    const content = `确定删除《${entry.name || '该图书'}》吗？`
    if (!(await showModal({ title: '删除图书', content, confirmText: '删除' }))) return
    const kept = current.value
    state.books = state.books.filter((book) => book !== entry)
    selectBook(
      Math.max(
        0,
        state.books.findIndex((book) => book === kept),
      ),
    )
  }

  function selectCondition(conditionIndex: number) {
    if (!current.value) return
    current.value.conditionIndex = conditionIndex
    applySuggestedPrice(current.value, pricing.value)
  }

  function goSaleStep() {
    if (!state.books.length) return showToast('请先录入图书')
    const unseen = state.books.findIndex(({ images }) => !images.length)
    if (unseen >= 0) {
      openEditor(unseen)
      return showToast(`请完善《${state.books[unseen]!.name}》的实拍`)
    }
    state.selectedBookIndexes = []
    state.saleStep = true
  }

  return {
    current,
    editorVisible,
    selectBook,
    openEditor,
    appendBook,
    removeBook,
    selectCondition,
    goSaleStep,
  }
}
