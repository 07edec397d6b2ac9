import { ref } from 'vue'
import { showToast } from '@/runtime/overlays'

interface SearchBarEvents {
  (event: 'searchName', text: string): void
  (event: 'searchResult', committed: true): void
  (event: 'keyResult', committed: false): void
  (event: 'update:fouce', focus: true): void
}

/** Search bar state: typing emits the text; committing turns it into a chip and starts the search. */
export function useSearchBar(emit: SearchBarEvents) {
  const text = ref('')
  const committed = ref('')
  const chip = ref('')

  function fill(input: string, term: string, shown = term) {
    text.value = input
    committed.value = term
    chip.value = shown
  }

  function type(input: string) {
    text.value = input
    const name = input.trim()
    if (name) emit('searchName', name)
  }

  function commit() {
    if (!chip.value) {
      fill('', text.value, text.value.trim())
      if (!chip.value) {
        fill('', '')
        return showToast('请输入搜索内容')
      }
    }
    emit('searchResult', true)
  }

  function edit() {
    // Only a committed term needs restoring; otherwise the field already holds the input.
    if (chip.value) fill(committed.value, committed.value, '')
    emit('keyResult', false)
    emit('update:fouce', true)
  }

  function clear() {
    fill('', '')
    emit('searchName', '')
  }

  /** The page puts a term into the bar, such as one of the history, and starts the search itself. */
  const parentMsg = (term: string) => fill('', term)

  return { text, chip, type, commit, edit, clear, parentMsg }
}
