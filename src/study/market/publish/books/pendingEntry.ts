import { wait } from '@/foundation/async/wait'
import { givesUp } from '@/foundation/navigation/useUnsaved'
import { getStorage } from '@/phone/storage'
import { openPage, topPage, type Page } from '@/runtime/pages'
import type { DeliveryPreference } from '../../../common/deliveryPreference'
import type { BookEntry } from './bookEntry'

/** All that the seller has entered on the publish page. */
export interface EntryState {
  books: BookEntry[]
  currentIndex: number
  /** The second step, "出售信息". */
  saleStep: boolean
  selectedBookIndexes: number[]
  /** The study's default delivery: null when it has none, missing until it has been read. */
  lastDeliveryModes?: DeliveryPreference | null
}

export const emptyEntryState = (): EntryState => ({
  books: [],
  currentIndex: 0,
  saleStep: false,
  selectedBookIndexes: [],
})

/** In memory only: the photos' local paths don't outlive the app's run. */
let pendingPublishEntry: { userId: string; snapshot: EntryState } | undefined

const currentUserId = () => String(getStorage('userId') ?? '')

/** Keeps the entries of a page that was closed by accident, and offers them on the page below. */
export async function keepPendingEntry(state: EntryState, previousPage: Page) {
  const own = { userId: currentUserId(), snapshot: JSON.parse(JSON.stringify(state)) as EntryState }
  pendingPublishEntry = own
  await wait(300)
  if (pendingPublishEntry !== own || topPage() !== previousPage) return
  const dropped = await givesUp({
    title: '是否误退？',
    content: `刚才录入的${own.snapshot.books.length}本图书还在，是否返回继续录入？`,
    cancelText: '放弃录入',
    confirmText: '继续录入',
  })
  if (pendingPublishEntry !== own || topPage() !== previousPage) return
  if (dropped) pendingPublishEntry = undefined
  else await openPage('/pagesstudy/pages/publish', { restoreEntry: 1 })
}

/** The kept entries, once, and only for the user who made them. */
export function takePendingEntry() {
  if (pendingPublishEntry?.userId !== currentUserId()) return
  const { snapshot } = pendingPublishEntry
  pendingPublishEntry = undefined
  return snapshot
}
