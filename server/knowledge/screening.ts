// Sensitive words can be handed in for review, where the post is turned down; forbidden ones are refused at once.
import { postStatus } from '@/shell/cards/knowledgeCards'
import { bare, post, type Call } from '../framework/routes'

const sensitive = ['代写', '刷单', '兼职', '盗版']
const forbidden = /加微信|赌博|博彩/g

const sensitiveIn = (text: string) => sensitive.filter((word) => text.includes(word))

post('/client/negativeWord/getSensitiveWord', ({ user: _writer, fields }) => sensitiveIn(fields.word))

/** A refusal names a text by its length and two hashes instead of repeating it. */
function contentKey(text: string) {
  const hash = (start: number, factor: number) =>
    text
      .split('')
      .reduce((sum, unit) => (Math.imul(sum, factor) + unit.charCodeAt(0)) >>> 0, start)
      .toString(16)
  return `${text.length}:${hash(0, 31)}:${hash(5381, 65599)}`
}

/** The reply that refuses these texts and marks their forbidden passages; nothing when they may be stored. */
export function rejectionOf(...texts: string[]) {
  const highlights = texts.flatMap((text) => {
    const ranges = [...text.matchAll(forbidden)].map(({ 0: word, index }) => [index, index + word.length])
    return ranges.length ? { contentKey: contentKey(text), ranges } : []
  })
  if (!highlights.length) return
  return bare({ resultCode: '002004', resultDes: '内容含有违规信息，请修改后再提交', data: { highlights } })
}

interface Reviewed {
  status: 1 | 2 | 3
  rejectionReason: string
}

/** Passes a clean post at once; one with sensitive words waits for the reviewer. */
export function moderate({ server }: Call, saved: Reviewed, text: string) {
  const words = sensitiveIn(text)
  Object.assign(saved, {
    status: words.length ? postStatus.inReview : postStatus.published,
    rejectionReason: '',
  })
  if (!words.length) return
  server.timers.after(5, () => {
    if (saved.status !== postStatus.inReview) return
    saved.status = postStatus.rejected
    saved.rejectionReason = `含有广告内容：${words.join('、')}`
  })
}
