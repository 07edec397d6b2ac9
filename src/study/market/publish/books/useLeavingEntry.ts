import { givesUp, staysWhileSending, useLeavingGuard } from '@/foundation/navigation/useUnsaved'
import { onUnload, pageStack, usePage } from '@/runtime/pages'
import { keepPendingEntry, type EntryState } from './pendingEntry'

/** No way back interrupts a submit, and `pending` entries are never dropped unasked. */
export function useLeavingEntry(publishing: () => boolean, pending: () => EntryState | undefined) {
  const previousPage = pageStack[pageStack.indexOf(usePage()) - 1]
  let entryLeaving = false

  useLeavingGuard(
    // A swipe has dragged the page away already: it may go, and its entries are offered on the page below.
    (cause) => publishing() || (!!pending() && cause !== 'gesture'),
    async () => {
      if (publishing()) return staysWhileSending()
      const content = `已录入${pending()!.books.length}本图书，离开将放弃本次录入。若是误操作，请选择继续录入。`
      entryLeaving = await givesUp({ title: '确认离开录入？', content, confirmText: '继续录入' })
      return entryLeaving
    },
  )

  onUnload(() => {
    const state = pending()
    if (state && previousPage && !entryLeaving) void keepPendingEntry(state, previousPage)
  })
}
