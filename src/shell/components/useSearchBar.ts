import { ref } from 'vue'

interface SearchBarEvents {
  (event: 'searchName', text: string): void
  (event: 'searchResult', committed: true): void
  (event: 'keyResult', committed: false): void
  (event: 'update:fouce', focus: true): void
  (event: 'update:searched', term: string): void
}

/** Search bar state: typing emits the text; committing shows it as a chip and starts the search. */
export function useSearchBar(emit: SearchBarEvents) {
  const text = ref('')
  /** The committed term, until it is edited. */
  const chip = ref('')

  function type(input: string) {
    const name = input.trim()
    const emptied = !name && !!text.value.trim()
    text.value = input
    // Results must not outlive their text.
    if (emptied) emit('update:searched', '')
    if (name || emptied) emit('searchName', name)
  }

  function commit() {
    chip.value = text.value.trim()
    emit('update:searched', chip.value)
    emit('searchResult', true)
  }

  function edit() {
    chip.value = ''
    emit('keyResult', false)
    emit('update:fouce', true)
  }

  function clear() {
    chip.value = ''
    type('')
  }

  /** The page puts a term into the bar, such as one of the history, and starts the search itself. */
  function parentMsg(term: string) {
    text.value = term
    chip.value = term
  }

  return { text, chip, type, commit, edit, clear, parentMsg }
}
