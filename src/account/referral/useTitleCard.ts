import { ref, shallowRef } from 'vue'
import { onLoad } from '@/runtime/pages'
import type { MessengerTitle } from '@/sharecards/records'
import { confirmMessage, waitingMessages } from '@/shell/popups/waitingMessages'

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
    const [message] = await waitingMessages<MessengerTitle>('messengerTitle')
    if (!message) return
    messageId = message.id
    open(message.param)
  })

  function acknowledge() {
    if (messageId) confirmMessage(messageId)
    messageId = undefined
  }

  function close() {
    titleshow.value = false
    acknowledge()
  }

  return { titleshow, shizhedata, open, close, acknowledge }
}
