import { computed, shallowRef } from 'vue'
import { getStorage, setStorage } from '@/phone/storage'
import { showModal } from '@/runtime/overlays'

interface Entry {
  categoryName: string
}

const key = 'historyList'

/** What the reader has searched for, the last first; each text stands there once. */
export function useSearchHistory() {
  const historyList = shallowRef<Entry[]>(getStorage(key) ?? [])
  const searched = computed(() =>
    historyList.value.map(({ categoryName }) => categoryName).filter((text) => text.trim()),
  )

  function keep(entries: Entry[]) {
    historyList.value = entries
    setStorage(key, entries)
  }

  const remember = (text: string) =>
    keep([{ categoryName: text }, ...historyList.value.filter(({ categoryName }) => categoryName !== text)])

  async function forget() {
    if (await showModal({ title: '提示', content: '确认删除全部历史记录?' })) keep([])
  }

  return { searched, remember, forget }
}
