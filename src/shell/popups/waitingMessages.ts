import { parseJson } from '@/foundation/format/json'
import { basePopMessage } from '@/foundation/records/popMessages'
import { post } from '@/foundation/request'
import { popTypes } from './popTypes'

/** A popup message with its `param` parsed. */
export interface WaitingMessage<Content = object> {
  id: string
  popType: string | number
  param: Content
}

/** What messages tell the user of. */
const subjects = {
  pointsGrade: [popTypes.pointsGrade],
  messengerTitle: [popTypes.messengerTitle],
  freeCentre: [popTypes.coupon, popTypes.subsidy, popTypes.newBook],
  pointsWon: [popTypes.pointsWon],
  beanReward: [popTypes.beanReward],
}
type Subject = keyof typeof subjects

export const tellsOf = ({ popType }: WaitingMessage, subject: Subject) =>
  subjects[subject].some((type) => type === Number(popType))

/** Parses a message's `param`; undefined if it is invalid or has `show: false`. */
export function readParam<Content>(param: unknown): Content | undefined {
  const content = typeof param === 'string' ? parseJson(param) : param
  const shown = typeof content === 'object' && content && (content as { show?: boolean }).show !== false
  return shown ? (content as Content) : undefined
}

/** Tells the server that the user has seen a message: it does not come again. */
export const confirmMessage = (id: string) =>
  void post('/client/basePopMessage/confirmSendMessage', { id }, 'wutip')

/**
 * Pending messages on one subject or several. Those with nothing to show are confirmed at once, or they would come again
 * each time.
 */
export async function waitingMessages<Content>(...wanted: Subject[]): Promise<WaitingMessage<Content>[]> {
  const asked = wanted.flatMap((subject): number[] => subjects[subject])
  const messages = (await basePopMessage(asked.join(','))) ?? []
  return messages.flatMap((message) => {
    const param = readParam<Content>(message.param)
    if (param) return { ...message, param }
    confirmMessage(message.id)
    return []
  })
}
