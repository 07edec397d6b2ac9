import { ref, watch } from 'vue'
import { wait } from '@/foundation/async/wait'
import { entrySaved } from '@/foundation/navigation/back'
import { useLeaving } from '@/foundation/navigation/useLeaving'
import { freezhisbind } from '@/foundation/records/popMessages'
import { postJson, success, type Reply } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { store } from '@/foundation/store'
import { showModal, showToast } from '@/runtime/overlays'
import { pageStack, topPage, usePage } from '@/runtime/pages'

type Saved = Reply<{ id?: string | null }> | undefined

interface Writer {
  /** The post being edited. */
  id?: string
  from?: string
  /** Tells the lists of the user's own posts what to reload. */
  firstType?: 'notes' | 'start' | 'shuzhai' | 'review' | 'shudan'
  toast?: string
  delay?: number
  /** How many pages lie between the free centre and the saved post. */
  depth?: number
  /** How many pages the writer goes back. */
  back?: number
  /** Opens the page that follows; without it the writer goes back. */
  next?: (id: string) => unknown
}

export const savePost = (record: 'bookNote' | 'bookReviews' | 'bookList', body: object, editing: unknown) =>
  postJson<{ id?: string | null }>(`/client/${record}/${editing ? 'update' : 'add'}`, body)

/** Toasts the first requirement that is not met. True when all are. */
export function filledIn(...requirements: [met: unknown, refusal: string][]) {
  const unmet = requirements.find(([met]) => !met)
  if (unmet) showToast(unmet[1])
  return !unmet
}

/** What all writers do from the tap on their publish button to the page that follows. */
export function usePublishing(writer: Writer) {
  const { from, firstType, toast = '提交成功', delay = 1000, depth = 1, back = 1, next } = writer
  const page = usePage()
  const leave = useLeaving()
  const saving = ref(false)
  /** A saved post whose prize is not bound yet; further taps only repeat the binding. */
  let unbound: string | undefined

  /** True when the text may be sent: it is clean, or its author hands it in for review. */
  async function screened(word: string) {
    const reply = await postJson<string[]>('/client/negativeWord/getSensitiveWord', { word })
    if (!success(reply)) return false
    const words = rowsIn(reply.data)
    if (!words.length) return true
    if (topPage() !== page) return false
    const content = `内容包含敏感词：${words.join(',')}`
    return showModal({ title: '提示', content, cancelText: '去修改', confirmText: '提交审核' })
  }

  /** `attempt` checks and sends the post; it gives nothing when it stopped before sending. */
  async function publish(attempt: () => Promise<Saved>) {
    if (saving.value) return
    saving.value = true
    try {
      if (unbound !== undefined) return await bindPrize(unbound)
      const reply = await attempt()
      if (!success(reply)) return
      entrySaved(page)
      showToast(toast, { icon: 'success', duration: 2000 })
      if (firstType) store.setValue('firstType', firstType)
      await wait(delay)
      await leadOn(reply.data?.id || writer.id || '')
    } finally {
      // A closed page still takes part in its transition.
      saving.value = !pageStack.includes(page)
    }
  }

  async function leadOn(id: string) {
    if (from === 'freeCenter') return bindPrize(id)
    if (!(await onTopAgain())) return
    if (from === 'search') await leave(0, 2)
    else await (id && next ? next(id) : leave(0, back))
  }

  async function bindPrize(id: string) {
    unbound = id
    await freezhisbind(id)
    // Only a successful binding clears the task.
    if (!store.freezhis && (await onTopAgain())) await leave(0, depth)
  }

  /** Waits while another page covers the writer. False when the writer has been closed. */
  async function onTopAgain() {
    const covered = () => pageStack.includes(page) && topPage() !== page
    if (covered()) await new Promise((resolve) => watch(covered, resolve, { once: true }))
    return topPage() === page
  }

  return { saving, screened, publish }
}
