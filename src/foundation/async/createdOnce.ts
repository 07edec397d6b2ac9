import { hideLoading, showModal } from '@/runtime/overlays'
import { topPage } from '@/runtime/pages'
import { detours, success, type Reply } from '../request'
import { underway } from './underway'

type Answer<Made> = Promise<Reply<Made> | undefined>

/** Personal-study paths report a missing answer as a reply of their own. */
const isLost = (reply: Reply | undefined) => !reply || reply.resultCode === 'NETWORK_ERROR'

const mayExist = '上一次提交没有收到结果，可能已经成功。再次提交可能会重复。'
const existsOtherwise = '上一次提交已经成功，现在的内容与它不同。再次提交会多出一份。'

/**
 * Wraps a request that creates something, so that a lost answer and another tap don't create it twice.
 *
 * `send` must resolve with nothing only for a lost answer, so `post` needs a flag. Where a request that the page uses
 * anyway tells whether a lost one has arrived, `find` asks it: a success carries what was created, or no data when
 * there is nothing. Otherwise the user is asked before anything is sent again. Resolves as `send` does, and with
 * nothing when nothing was sent.
 */
export function createdOnce<Body, Made>(
  send: (body: Body) => Answer<Made>,
  find?: (sent: Body, sentAt: number) => Answer<Made>,
) {
  /** The last request, if its answer was lost. The body is kept as text: a form goes on changing. */
  let lost: { text: string; at: number } | undefined

  return async (body: Body): Answer<Made> => {
    const text = JSON.stringify(body)
    if (lost) {
      const page = topPage()
      const found = find && (await underway(find(JSON.parse(lost.text) as Body, lost.at), '查询结果中'))
      // Without an answer nothing has been cleared up. Who has left meanwhile isn't asked on another page.
      if ((find && isLost(found)) || topPage() !== page) return
      const exists = success(found) && !!found.data
      if (exists && lost.text === text) {
        lost = undefined
        return found
      }
      if (exists || !success(found)) {
        hideLoading()
        const content = exists ? existsOtherwise : mayExist
        if (!(await showModal({ title: '提示', content, confirmText: '仍要提交' }))) return
      }
      lost = undefined
    }
    const [at, before] = [Date.now(), detours]
    const reply = await send(body)
    // Who was led to log in or to choose a region has been refused.
    if (isLost(reply) && detours === before) lost = { text, at }
    return reply
  }
}
