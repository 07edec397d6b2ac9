import { onBeforeUnmount, onMounted, watch, type Ref } from 'vue'
import { askModal, hideToast, notice, showLoading, showToast, type ModalOptions } from '@/runtime/overlays'
import type { BackCause } from '@/runtime/pageStack'
import { onBackPress, topPage, usePage } from '@/runtime/pages'
import { lostNotice } from '../async/createdOnce'
import { goBack, leavingGuards } from './back'

function ask(question: ModalOptions) {
  hideToast()
  return askModal(question)
}

/** True only for the button that leaves: the back key closes the question too, and must not cost the entries. */
export const givesUp = async ({
  content = '离开将放弃已填写的内容。若是误操作，请选择继续填写。',
  ...question
}: ModalOptions = {}) =>
  (await ask({
    title: '确认离开？',
    content: lostNotice() + content,
    cancelText: '确认离开',
    confirmText: '继续填写',
    ...question,
  })) === false

/** The answer of a page that waits for its submit. A toast would take the loading overlay away. */
export function staysWhileSending() {
  const tell = notice.value?.kind === 'loading' ? showLoading : showToast
  tell('正在提交，请稍候')
  return false
}

/**
 * Offers to save before the page is left; `save` leads away by itself. True when the changes are dropped, which is no
 * choice while they are on their way.
 */
export async function dropsChanges(content: string, saving: Readonly<Ref<boolean>>, save: () => unknown) {
  if (saving.value) return staysWhileSending()
  const saves = await ask({ title: '提示', content, cancelText: '不保存', confirmText: '保存' })
  if (saves) await save()
  return saves === false
}

/** While it `holds`, every way back (title bar, key, swipe, browser) waits until `mayLeave` agrees. */
export function useLeavingGuard(
  holds: (cause?: BackCause) => boolean,
  mayLeave: () => Promise<boolean> = givesUp,
  settle?: () => void,
) {
  const page = usePage()
  let asking = false

  async function pass() {
    if (!holds()) return true
    if (asking) return false
    asking = true
    const agreed = await mayLeave().finally(() => (asking = false))
    return agreed && topPage() === page
  }

  const release = () => void (leavingGuards.get(page) === guard && leavingGuards.delete(page))
  const guard = { pass, settle: settle ?? release }
  leavingGuards.set(page, guard)
  onBeforeUnmount(release)

  onBackPress((cause) => {
    if (leavingGuards.get(page) !== guard || !holds(cause)) return false
    void goBack()
    return true
  })
  return pass
}

interface FirstState {
  before?: string
}

/**
 * Whether `entry` differs from what it was at first, or when it was last settled. An entry that is loaded stays
 * undefined until then. Where it outlives a reload, so does its `first` state.
 */
export function useChanged(entry: () => unknown, first: FirstState = {}) {
  const now = () => JSON.stringify(entry())
  const settle = () => void (first.before = now())
  onMounted(() => first.before ?? settle())
  // The loaded values may follow a moment after the sign that they are there.
  watch(
    () => entry() === undefined,
    () => setTimeout(settle),
  )
  return { changed: () => ![undefined, first.before].includes(now()), settle }
}

/**
 * Asks before an `entry` that was changed and not saved is left behind. Returns the question, for a button that drops
 * the entry and stays on the page.
 */
export function useUnsaved(entry: () => unknown, mayLeave?: () => Promise<boolean>, first?: FirstState) {
  const { changed, settle } = useChanged(entry, first)
  return useLeavingGuard(changed, mayLeave, settle)
}
