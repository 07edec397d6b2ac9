import { ref, shallowRef } from 'vue'
import { basePopMessage } from '@/foundation/records/popMessages'
import { post } from '@/foundation/request'
import { onLoad } from '@/runtime/pages'
import type { MessengerTitle } from '@/sharecards/records'

function readTitle(param: string): MessengerTitle | undefined {
  try {
    return JSON.parse(param) ?? undefined
  } catch {
    return undefined
  }
}

/** The card that congratulates on a title; it opens by itself when the server has a new one to tell. */
export function useTitleCard() {
  const titleshow = ref(false)
  const shizhedata = shallowRef<MessengerTitle>()
  /** The message on the card, until it is acknowledged. */
  let messageId: string | undefined

  function open(title?: MessengerTitle) {
    shizhedata.value = title
    titleshow.value = true
  }

  onLoad(async () => {
    const [message] = (await basePopMessage('2')) ?? []
    const title = message && readTitle(message.param)
    if (!title) return
    messageId = message.id
    open(title)
  })

  function acknowledge() {
    if (messageId) void post('/client/basePopMessage/confirmSendMessage', { id: messageId })
    messageId = undefined
  }

  function close() {
    titleshow.value = false
    acknowledge()
  }

  return { titleshow, shizhedata, open, close, acknowledge }
}
