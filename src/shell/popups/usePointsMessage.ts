import { reactive } from 'vue'
import { forThisUser } from '@/foundation/login/forThisUser'
import { store } from '@/foundation/store'
import { confirmMessage, waitingMessages } from './waitingMessages'

/** The next page may ask before the server has heard of a confirmation. */
const confirmed = new Set<string>()

/** State of the "points won" dialog. Shows one message each time its host is shown. */
export function usePointsMessage() {
  const pointsWon = reactive({ show: false, title: '', points: 0 })
  let id = ''

  async function getPoints() {
    if (!store.loginStatus) return
    const messages =
      (await forThisUser(waitingMessages<{ description?: string; pointsValue?: number }>('pointsWon'))) ?? []
    const message = messages.find((one) => !confirmed.has(one.id))
    if (!message) return
    id = message.id
    const { description, pointsValue } = message.param
    Object.assign(pointsWon, { show: true, title: description ?? '', points: pointsValue ?? 0 })
  }

  /** Closes the dialog and confirms the message, at most once. */
  function pointsGetdialogClose() {
    pointsWon.show = false
    if (!id) return
    confirmed.add(id)
    confirmMessage(id)
    id = ''
  }

  /** Drops the message of a user who has left, unconfirmed. */
  function forgetPoints() {
    pointsWon.show = false
    id = ''
  }

  return { pointsWon, getPoints, pointsGetdialogClose, forgetPoints }
}
