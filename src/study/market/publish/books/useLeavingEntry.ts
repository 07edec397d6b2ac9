import { useAction } from '@/foundation/async/useAction'
import { goBack } from '@/foundation/navigation/back'
import { showToast } from '@/runtime/overlays'
import { onBackPress, onUnload, pageStack, usePage } from '@/runtime/pages'
import { givesUp, keepPendingEntry, type EntryState } from './pendingEntry'

/** The publish page's way back: it waits for a running submit, and never drops `pending` entries unasked. */
export function useLeavingEntry(publishing: () => boolean, pending?: () => EntryState | undefined) {
  const previousPage = pageStack[pageStack.indexOf(usePage()) - 1]
  let entryLeaving = false

  const requestEntryBack = useAction(async () => {
    if (publishing()) return showToast('正在提交，请稍候')
    const count = pending?.()?.books.length
    const content = `已录入${count}本图书，离开将放弃本次录入。若是误操作，请选择继续录入。`
    if (count && !(await givesUp({ title: '确认离开录入？', content, cancelText: '确认离开' }))) return
    entryLeaving = true
    entryLeaving = await goBack({ aloneToShell: true })
  })

  onBackPress((cause) => {
    // A swipe has dragged the page away already: it may go, and its entries are offered on the page below.
    const holds = publishing() || (!!pending?.() && cause !== 'gesture')
    if (holds) void requestEntryBack()
    return holds
  })

  onUnload(() => {
    const state = pending?.()
    if (state && previousPage && !entryLeaving) void keepPendingEntry(state, previousPage)
  })

  return requestEntryBack
}
