import { reactive } from 'vue'
import { store } from '@/foundation/store'
import { confirmMessage, waitingMessages } from './waitingMessages'

/** State of the "points won" dialog. Shows one message each time the shell is shown. */
export function usePointsMessage() {
  const pointsWon = reactive({ show: false, title: '', points: 0 })
  let id = ''

  async function getPoints() {
    if (!store.loginStatus) return
    const [message] = await waitingMessages<{ description?: string; pointsValue?: number }>('6')
    if (!message) return
    id = message.id
    const { description, pointsValue } = message.param
    Object.assign(pointsWon, { show: true, title: description ?? '', points: pointsValue ?? 0 })
  }

  /** Closes the dialog and confirms the message, at most once. */
  function pointsGetdialogClose() {
    pointsWon.show = false
    if (id) confirmMessage(id)
    id = ''
  }

  return { pointsWon, getPoints, pointsGetdialogClose }
}
