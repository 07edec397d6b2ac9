import { reactive } from 'vue'
import { store } from '@/foundation/store'
import { confirmMessage, waitingMessages } from './waitingMessages'

/** Tells the user of points won, with `pointsGetdialog`. Of several messages the others wait for later shows. */
export function usePointsMessage() {
  const pointsWon = reactive({ show: false, title: '', points: 0 })
  let id = ''

  async function getPoints() {
    if (!store.loginStatus) return
    const [message] = await waitingMessages<{ description?: string; pointsValue?: number }>('6')
    if (!message) return
    id = message.id
    const { description = '', pointsValue = 0 } = message.param
    Object.assign(pointsWon, { show: true, title: description, points: pointsValue })
  }

  /** Each way out of the dialog confirms the message, once. */
  function pointsGetdialogClose() {
    pointsWon.show = false
    if (id) confirmMessage(id)
    id = ''
  }

  return { pointsWon, getPoints, pointsGetdialogClose }
}
