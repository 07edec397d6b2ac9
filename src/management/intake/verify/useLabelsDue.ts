import { computed, shallowReactive, watch, type Ref } from 'vue'
import { isShareIn, type BookShare } from '@/sharing/shared/bookShare'
import { keepLabelsDue, labelCameOut, labelsDueOf } from '../../common/labelsDue'
import type { CheckLabels } from '../../labels/useCheckLabels'
import type { QualifiedRow } from './checkRows'
import type { useCheckLists } from './useCheckLists'

interface Order {
  shareId: Readonly<Ref<string>>
  info: Readonly<Ref<BookShare | undefined>>
}

/** The rows that are labelled as they are entered and still lack their labels; the order keeps them when it is left. */
export function useLabelsDue(
  { qualifiedList, catchUp }: ReturnType<typeof useCheckLists>,
  labels: CheckLabels,
  { shareId, info }: Order,
) {
  /** How many labels are missing, by the row's key. */
  const due = shallowReactive(new Map<number, number>())
  const unlabelled = computed(() =>
    labels.whileEntering.value ? qualifiedList.lines.filter(({ key }) => due.has(key)) : [],
  )

  const setDue = (key: number, left: number) => (left ? due.set(key, left) : due.delete(key))

  /** Each volume of a set gets its label. */
  const add = (key: number, { bookNum }: QualifiedRow) =>
    setDue(key, Math.max(1, parseInt(String(bookNum)) || 1))

  /** The missing labels by the copy's id, and what was deleted here, as text: only a change is written down. */
  const byId = computed(() => {
    const stored = qualifiedList.lines.filter(({ key, row }) => row.id && due.has(key))
    const missing = Object.fromEntries(stored.map(({ key, row }) => [row.id, due.get(key)]))
    return JSON.stringify([missing, qualifiedList.deletedIds])
  })

  function keep(text: string) {
    const [missing, deletedIds] = JSON.parse(text) as [Record<string, number>, string[]]
    const kept = labelsDueOf(shareId.value)
    // A book whose deletion is never saved stays in the order.
    for (const id of deletedIds) if (kept[id]) missing[id] = kept[id]
    keepLabelsDue(shareId.value, missing)
  }
  watch(byId, keep, { flush: 'sync' })

  /** Takes up what an earlier visit has left, without what the print page has done since. */
  function recall() {
    if (isShareIn(info.value, 'shared', 'ended')) keepLabelsDue(shareId.value)
    const kept = labelsDueOf(shareId.value)
    for (const { key, row } of qualifiedList.lines) if (row.id) setDue(key, kept[row.id] ?? 0)
  }

  /** Prints what is missing, until the printer fails. */
  async function print() {
    if (!unlabelled.value.length || !(await catchUp())) return
    for (const { key } of unlabelled.value) {
      const line = qualifiedList.find(key)
      if (!line?.saved || !line.row.id) continue
      const left = await labels.printRow(line.row, due.get(key) ?? 1)
      // A row that was corrected meanwhile needs another label.
      if (qualifiedList.find(key)?.saved) {
        setDue(key, left)
        // The job runs on when the page is left, and then nothing else writes this down.
        if (!left) labelCameOut(line.row.id)
      }
      if (left) return
    }
  }

  return { unlabelled, add, recall, print }
}
