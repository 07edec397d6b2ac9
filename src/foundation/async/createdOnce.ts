import { hideLoading, hideToast, showModal } from '@/runtime/overlays'
import { topPage, type Page } from '@/runtime/pages'
import { success, type Reply } from '../request'
import { isLost, sendChange } from '../request/sendChange'
import { underway } from './underway'

type Answer<Made> = Promise<Reply<Made> | undefined>

const noResult = '上一次提交没有收到结果，可能已经成功。'
const mayExist = `${noResult}再次提交可能会重复。`
const existsOtherwise = '上一次提交已经成功，现在的内容与它不同。再次提交会多出一份。'

/** The pages that have sent something whose answer was lost. */
const unanswered = new WeakSet<Page>()

/** What the question before leaving such a page must say first. */
export const lostNotice = (page = topPage()) => (page && unanswered.has(page) ? noResult : '')

/**
 * Wraps a request that creates something, so that a lost answer and another tap don't create it twice.
 *
 * `send` must resolve with nothing only for a lost answer, so `post` needs a flag. Where a request that the page uses
 * anyway tells whether a lost one has arrived, `find` asks it: a success carries what was created, or no data when
 * there is nothing. Otherwise the user is asked before anything is sent again. Resolves as `send` does, and with
 * nothing when nothing was sent.
 *
 * It remembers as long as it lives: make it outside the page where somebody may leave and soon send the same again.
 */
export function createdOnce<Body, Made>(
  send: (body: Body) => Answer<Made>,
  find?: (sent: Body, sentAt: number) => Answer<Made>,
) {
  /** The last request, if its answer was lost. The body is kept as text: a form goes on changing. */
  let lost: { text: string; at: number } | undefined

  function remember(page: Page | undefined, request?: typeof lost) {
    lost = request
    if (page) unanswered[request ? 'add' : 'delete'](page)
  }

  return async (body: Body): Answer<Made> => {
    const text = JSON.stringify(body)
    const page = topPage()
    if (lost) {
      const found = find && (await underway(find(JSON.parse(lost.text) as Body, lost.at), '查询结果中'))
      // Without an answer nothing has been cleared up. Who has left meanwhile isn't asked on another page.
      if ((find && isLost(found)) || topPage() !== page) return
      const exists = success(found) && !!found.data
      if (exists && lost.text === text) {
        remember(page)
        return found
      }
      if (exists || !success(found)) {
        hideLoading()
        // The failure of the first try would lie on the question.
        hideToast()
        const content = exists ? existsOtherwise : mayExist
        if (!(await showModal({ title: '提示', content, confirmText: '仍要提交' }))) return
      }
      remember(page)
    }
    const at = Date.now()
    const sent = await sendChange(() => send(body))
    if (sent.lost) remember(page, { text, at })
    return sent.reply
  }
}
