import { ref, type Ref } from 'vue'
import { getData } from '@/foundation/request'
import { markdownToHtml, replaceContent } from './answerHtml'
import { frameTypes, sequenceNumberOf, type AssistantSocketFrame } from './assistantChannel'
import { getFirstEmptyData, newEntry, type SessionEntry } from './sessionEntry'

/** Chunks come faster than anybody reads; they are drawn together. */
const drawEvery = 50

export const stopChat = () => getData('/client/capi/chat/stopChat')

/** Puts an answer together from the frames of the channel. */
export function useAnswerStream(sessionList: Ref<SessionEntry[]>, onFinished: () => void) {
  /** An answer is streaming, and can be stopped. */
  const isStopAnswer = ref(false)
  let isUserSendMessage = false
  let answer: SessionEntry | undefined
  let slots: (string | undefined)[] = []
  let drawTimer: ReturnType<typeof setTimeout> | undefined
  /** The end frame of a stopped answer may come after the next question. */
  let awaitsOldEnd = false

  function draw(text = getFirstEmptyData(slots).join('')) {
    clearTimeout(drawTimer)
    drawTimer = undefined
    if (answer) Object.assign(answer, { content: markdownToHtml(text), copyContent: text })
  }

  /** Adds the empty answer that the next chunks fill. */
  function expectAnswer() {
    isUserSendMessage = true
    slots = []
    sessionList.value.push(newEntry('answer', ''))
    answer = sessionList.value.at(-1)
  }

  /** Ends the stream. An empty answer would block the next question, so it goes. */
  function release() {
    const ended = answer
    clearTimeout(drawTimer)
    answer = drawTimer = undefined
    slots = []
    isStopAnswer.value = false
    if (ended && !ended.content) sessionList.value = sessionList.value.filter(({ key }) => key !== ended.key)
    return ended
  }

  async function finish() {
    draw(slots.join(''))
    const ended = release()
    const html = ended?.content
    if (!html) return
    const linked = await replaceContent(html)
    // The server may have withdrawn the answer during the look-ups.
    if (ended.content === html) ended.content = linked
    onFinished()
  }

  function stopAnswer() {
    awaitsOldEnd = true
    isStopAnswer.value = false
    draw()
    if (!answer?.content) release()
    return stopChat()
  }

  function takeChunk(number: number, content: string) {
    // The rest of an answer that began before the page opened.
    if (!isUserSendMessage && sessionList.value.at(-1)?.kind === 'user' && number > 1)
      return void stopAnswer()
    if (!answer || !Number.isInteger(number) || number < 1) return
    if (number === 1) {
      isStopAnswer.value = true
      awaitsOldEnd = false
    }
    if (!isStopAnswer.value) return
    slots[number - 1] = content
    drawTimer ??= setTimeout(() => draw(), drawEvery)
  }

  function takeEnd() {
    const isOld = awaitsOldEnd && !slots.length
    awaitsOldEnd = false
    if (!isOld) void finish()
  }

  function takeFrame(frame: AssistantSocketFrame) {
    const last = sessionList.value.at(-1)
    if (!last) return
    const content = String(frame.data?.content ?? '')
    const type = Number(frame.type)
    if (type === frameTypes.chunk) takeChunk(sequenceNumberOf(frame), content)
    else if (type === frameTypes.end) takeEnd()
    else if (type === frameTypes.replacement) {
      last.content = content
      answer ??= last
      release()
    }
  }

  return { isStopAnswer, current: () => answer, expectAnswer, takeFrame, stopAnswer, finish, release }
}
