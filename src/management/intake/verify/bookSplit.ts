import { reactive } from 'vue'
import { showToast } from '@/runtime/overlays'

const max = 500
const say = (text: string) => showToast(text, { duration: 3000 })

/** A count while it is typed may be empty or out of bounds. */
type Count = number | string
const numberOf = (count: Count) => parseInt(String(count)) || 0

/** The children's and the other books of an order. The second count follows the first until it is touched itself. */
export function bookSplit(shareBookNo: number) {
  const counts = reactive({ childrenBookNum: shareBookNo as Count, otherBookNum: 0 as Count })
  let linked = true

  const follow = (other: number) => linked && (counts.otherBookNum = other)

  function stepChildren(step: 1 | -1) {
    const next = numberOf(counts.childrenBookNum) + step
    const other = numberOf(counts.otherBookNum)
    counts.childrenBookNum = Math.min(max, Math.max(0, next))
    if (next < 0) {
      say('最少输入0本图书')
      follow(shareBookNo)
    } else if (next > max) {
      say(`一次最多可输入${max}本`)
      follow(0)
    } else if (step > 0) follow(Math.max(0, other - 1))
    else if (next < shareBookNo) follow(other + 1)
  }

  function settleChildren() {
    const typed = numberOf(counts.childrenBookNum)
    if (typed < 0) say('一次最少需输入0本')
    if (typed > max) say(`一次最多可输入${max}本`)
    counts.childrenBookNum = Math.min(max, Math.max(0, typed))
    follow(Math.max(0, shareBookNo - counts.childrenBookNum))
  }

  /** Moves the other count by a step, or only corrects what was typed. */
  function settleOther(step = 0) {
    linked = false
    const next = numberOf(counts.otherBookNum) + step
    if (next < 0) say('一次最少需共享0本')
    if (next > max) say(`一次最多可共享${max}本`)
    counts.otherBookNum = Math.min(max, Math.max(0, next))
  }

  const result = () => ({
    childrenBookNum: numberOf(counts.childrenBookNum),
    otherBookNum: numberOf(counts.otherBookNum),
  })

  return { counts, stepChildren, settleChildren, settleOther, result }
}
