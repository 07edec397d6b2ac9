import { hideLoading, hideToast, showModal } from '@/runtime/overlays'
import { topPage, type Page } from '@/runtime/pages'
import { isLost, success, type Reply } from '../request'
import { underway } from './underway'

type Answer<Made> = Promise<Reply<Made> | undefined>

/** Something that was sent, as text: a form goes on changing. `entry` is the page that holds it. */
interface Sent {
  text: string
  entry?: Page
  at: number
}

const noResult = '上一次提交没有收到结果，可能已经成功。'
const mayExist = `${noResult}再次提交可能会重复。`
const existsOtherwise = '上一次提交已经成功，现在的内容与它不同。再次提交会多出一份。'
const isAccepted = '已提交过，仍要再次提交？'

/** Whoever sends the same from another page within this time is trying again; later it is something new. */
const soon = 10 * 60_000

/** The pages that have sent something whose answer was lost. */
const unanswered = new WeakSet<Page>()

/** What the question before leaving such a page must say first. */
export const lostNotice = (page = topPage()) => (page && unanswered.has(page) ? noResult : '')

function asks(content: string) {
  hideLoading()
  // The failure of the first try would lie on the question.
  hideToast()
  return showModal({ title: '提示', content, confirmText: '仍要提交' })
}

/**
 * Wraps a request that creates something, so that neither a lost answer nor a form that stays open below the result
 * creates it twice.
 *
 * Where a request that the page uses anyway tells whether a lost one has arrived, `find` asks it: a success carries what
 * was created, or no data when there is nothing. Otherwise the user is asked before anything is sent again. Resolves as
 * `send` does, and with nothing when nothing was sent.
 *
 * Only another try of the same entry is asked about: from the same page, or soon the same content from another one. So
 * make it outside the page where people may leave and come back. `repeatable` is what is created again and again
 * from one page on purpose.
 */
export function createdOnce<Body, Made>(
  send: (body: Body) => Answer<Made>,
  find?: (sent: Body, sentAt: number) => Answer<Made>,
  { repeatable = false } = {},
) {
  let lost: Sent[] = []
  const accepted = new WeakMap<Page, string>()

  function settle(sent: Sent) {
    lost = lost.filter((each) => each !== sent)
    if (sent.entry) unanswered.delete(sent.entry)
  }

  /** `entry` is the page that holds what was entered, when another one sends it. */
  return async (body: Body, entry = topPage()): Answer<Made> => {
    // A function has no JSON: as `undefined` it would equal what a page has had accepted that has sent nothing yet.
    const text = String(JSON.stringify(body))
    const page = topPage()
    const now = Date.now()
    const earlier = lost.find((it) => it.entry === entry || (it.text === text && now - it.at < soon))
    if (earlier) {
      const found = find && (await underway(find(JSON.parse(earlier.text) as Body, earlier.at), '查询结果中'))
      // Without an answer nothing has been cleared up. Who has left meanwhile isn't asked on another page.
      if ((find && isLost(found)) || topPage() !== page) return
      const exists = success(found) && !!found.data
      if (exists && earlier.text === text) {
        settle(earlier)
        return found
      }
      if ((exists || !success(found)) && !(await asks(exists ? existsOtherwise : mayExist))) return
      settle(earlier)
    } else if (!repeatable && entry && accepted.get(entry) === text && !(await asks(isAccepted))) return

    const sent = { text, entry, at: Date.now() }
    const reply = await send(body)
    if (isLost(reply)) {
      lost.push(sent)
      if (entry) unanswered.add(entry)
    } else if (success(reply) && entry) accepted.set(entry, text)
    return reply
  }
}
