import { getData, success } from '../request'
import { rowsOf } from '../request/rowsOf'
import { store } from '../store'

/** A one-time popup message from the server. */
interface PopMessage {
  id: string
  popType: string | number
  /** JSON text; its fields depend on the type. */
  param: string
}

/** Messages of the given types (several joined by commas) that wait to be shown. */
export const basePopMessage = async (popType: string) =>
  rowsOf(await getData<PopMessage[]>('/client/basePopMessage/query', { popType }))

/** Claims the free-centre task for which the user has just published something. */
export async function freezhisbind<T = unknown>(taskId: string): Promise<T | undefined> {
  const { prizeId, taskType } = store.freezhis ?? {}
  const reply = await getData<T>('/client/activityPlan/receivePrizeJoinActivity', {
    prizeId,
    taskType,
    taskId,
  })
  if (!success(reply)) return
  store.setValue('freezhis', undefined)
  return reply.data ?? undefined
}
