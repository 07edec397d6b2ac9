import { nextTick, onBeforeUnmount, onMounted, ref, watch, type Ref } from 'vue'
import { usePage } from '@/runtime/pages'

const bottomThreshold = 24
/** Rows are measured a few frames after they are drawn. */
const settlingFrames = 4

/** Keeps the message list at its end while the reader is there, and in its place otherwise. */
export function useChatScroll(scroller: Readonly<Ref<HTMLElement | null>>) {
  const page = usePage()
  const isAtBottom = ref(true)
  const newMessageCount = ref(0)
  watch(isAtBottom, (atBottom) => atBottom && (newMessageCount.value = 0))

  let knownSize = ''
  const sizeOf = (list: HTMLElement) => `${list.scrollHeight}/${list.clientHeight}`

  let following = 0

  /** Holds the end in view until the rows have settled. */
  async function follow() {
    const list = scroller.value
    if (!list) return
    knownSize = sizeOf(list)
    following++
    for (let frame = 0; frame < settlingFrames && isAtBottom.value && page.visible; frame++) {
      list.scrollTop = list.scrollHeight
      await new Promise(requestAnimationFrame)
    }
    following--
  }

  const resized = new ResizeObserver(follow)
  onMounted(() => [scroller.value!, ...scroller.value!.children].forEach((part) => resized.observe(part)))
  onBeforeUnmount(() => resized.disconnect())

  /** True when the reader has come to the top. */
  function onScroll() {
    const list = scroller.value
    if (!list?.clientHeight) return false
    if (list.scrollHeight - list.scrollTop - list.clientHeight <= bottomThreshold) isAtBottom.value = true
    // A gap that comes from new rows or from the keyboard doesn't mean that the reader has left the end.
    else if (!following && sizeOf(list) === knownSize) isAtBottom.value = false
    return !isAtBottom.value && list.scrollTop <= bottomThreshold
  }

  async function toBottom() {
    isAtBottom.value = true
    await nextTick()
    await follow()
  }

  /** Runs a change that adds rows above, while the message with this id stays where it is on the screen. */
  async function keepPlace(id: string, change: () => void) {
    const list = scroller.value
    if (!list) return change()
    const place = () =>
      list.querySelector(`#${CSS.escape(`chat-message-${id}`)}`)?.getBoundingClientRect().top
    const [top, fromEnd] = [place(), list.scrollHeight - list.scrollTop]
    change()
    await nextTick()
    list.scrollTop = list.scrollHeight - fromEnd
    for (let frame = 0; top !== undefined && frame < settlingFrames; frame++) {
      await new Promise(requestAnimationFrame)
      const shift = (place() ?? top) - top
      if (shift) list.scrollTop += shift
    }
  }

  return { isAtBottom, newMessageCount, onScroll, toBottom, keepPlace }
}

export type ChatScroll = ReturnType<typeof useChatScroll>
