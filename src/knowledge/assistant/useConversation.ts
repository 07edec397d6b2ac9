import { computed, ref } from 'vue'
import { briefly } from '@/foundation/async/briefly'
import { useAction } from '@/foundation/async/useAction'
import { inPassing, isLost, postJson, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { onHide, onLoad, onShow, onUnload, pageStack, replacePage, usePage } from '@/runtime/pages'
import { assistantChannel } from './assistantChannel'
import {
  isOver,
  isSessionFull,
  needsSeparator,
  newEntry,
  separator,
  sessionPause,
  welcome,
  type SessionEntry,
} from './sessionEntry'
import { stopChat, useAnswerStream } from './useAnswerStream'
import { useHistory } from './useHistory'

interface View {
  toEnd(): unknown
  keepPlace(change: () => void): unknown
}

/** Far longer than an answer takes to begin, or to go on. */
const longestSilence = 60_000

const logIn = () => replacePage('/pages/index/login', { isReadAssistant: 1 })

/** The conversation with the assistant: questions go by request, answers come over the channel. */
export function useConversation(view: View) {
  const page = usePage()
  const sessionList = ref<SessionEntry[]>([])
  const inputContent = ref('')
  /** "1": the next question opens a session. */
  let firstMessageType = '1'
  let idleTimer: ReturnType<typeof setTimeout> | undefined

  const history = useHistory(sessionList, view.keepPlace)
  const stream = useAnswerStream(sessionList, () => {
    if (!send.busy.value && !stream.current() && isSessionFull(sessionList.value)) newSession()
  })
  const channel = assistantChannel(
    (frame) => {
      awaitFrame()
      stream.takeFrame(frame)
    },
    () => {
      if (isAnswering.value) tellLost()
      void stream.finish()
    },
  )

  /** Nothing has come for long: the answer is slow, or its connection has died without a word. It may still come. */
  const isOverdue = ref(false)
  let silenceTimer: ReturnType<typeof setTimeout> | undefined
  const isAnswering = computed(
    () => !isOverdue.value && (stream.isStopAnswer.value || sessionList.value.at(-1)?.content === ''),
  )
  const isStreaming = computed(() => stream.isStopAnswer.value && isAnswering.value)
  const tell = (text: string) => page.visible && showToast(text, { duration: 2000 })
  const tellLost = () => tell('连接已断开，请重新提问')

  function awaitFrame() {
    clearTimeout(silenceTimer)
    isOverdue.value = false
    silenceTimer = setTimeout(() => {
      if (!isAnswering.value) return
      isOverdue.value = true
      tell('回答迟迟未到，可以重新提问')
    }, longestSilence)
  }

  /** The next question gets a connection of its own. It waits for the stop, which would end its own answer otherwise. */
  function giveUpOverdue() {
    if (!isOverdue.value) return
    isOverdue.value = false
    channel.closeWebsocket()
    return briefly(inPassing(stream.stopAnswer))
  }

  function newSession() {
    firstMessageType = '1'
    const last = sessionList.value.at(-1)
    if (last && !last.content) stream.release()
    if (last?.kind !== 'welcome') sessionList.value.push(welcome())
  }

  function fiveMinutesTimer() {
    clearTimeout(idleTimer)
    idleTimer = setTimeout(newSession, sessionPause)
  }

  const send = useAction(async (content: string) => {
    fiveMinutesTimer()
    const stopped = giveUpOverdue()
    if (needsSeparator(sessionList.value)) sessionList.value.push(separator())
    sessionList.value.push({ ...newEntry('user', content), sendStatus: 'sending' })
    const question = sessionList.value.at(-1)!
    inputContent.value = ''
    view.toEnd()

    await Promise.all([channel.probe(), stopped])
    const message = { roomId: getStorage('userId'), msgType: '1', body: { content, firstMessageType } }
    const reply = await postJson('/client/capi/chat/msg', message)
    if (!success(reply)) {
      if (isLost(reply)) channel.closeWebsocket()
      sessionList.value = sessionList.value.filter(({ key }) => key !== question.key)
      inputContent.value = content + inputContent.value
      return
    }
    question.sendStatus = 'sent'
    firstMessageType = '2'
    if (!channel.isAlive()) return void tellLost()
    stream.expectAnswer()
    awaitFrame()
  })

  const canSend = computed(
    () => !!inputContent.value.trim() && !!sessionList.value.length && !isAnswering.value && !send.busy.value,
  )

  function sendText() {
    if (!store.loginStatus) void logIn()
    else if (canSend.value) void send(inputContent.value)
  }

  const loadOlder = () => void (store.loginStatus ? history.getHistory() : logIn())

  onLoad<{ shortcutContent: string }>(async ({ shortcutContent = '' }) => {
    inputContent.value = shortcutContent
    fiveMinutesTimer()
    const current = await history.getCurrentSessionList()
    firstMessageType = current.length ? '2' : '1'
    sessionList.value = current.length ? current : [separator(), welcome()]
    if (!current.length) await history.getHistory()
  })

  onShow(() => {
    void channel.probe()
    const last = sessionList.value.at(-1)
    if (last && isOver(last.createTime)) newSession()
  })

  onHide(async () => {
    // A page that is closing stops the answer when it unloads.
    if (!pageStack.includes(page)) return
    const stopped = stream.current()
    await stopChat()
    // The reader may be back already, and have asked again.
    if (!page.visible) channel.closeWebsocket()
    if (!page.visible || stream.current() === stopped) void stream.finish()
  })

  onUnload(() => {
    clearTimeout(idleTimer)
    clearTimeout(silenceTimer)
    channel.closeWebsocket()
    void stream.stopAnswer()
  })

  const { stopAnswer } = stream
  return { sessionList, inputContent, history, isStreaming, canSend, sendText, stopAnswer, loadOlder }
}
