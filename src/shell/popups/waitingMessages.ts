import { basePopMessage } from '@/foundation/records/popMessages'
import { post } from '@/foundation/request'

/** A message whose content has been read. */
export interface WaitingMessage<Content = object> {
  id: string
  popType: string | number
  param: Content
}

/** The content of a message; nothing when it can't be read or is not to be shown. */
export function readParam<Content>(param: unknown): Content | undefined {
  try {
    const content: unknown = typeof param === 'string' ? JSON.parse(param) : param
    const shown = typeof content === 'object' && content && (content as { show?: boolean }).show !== false
    return shown ? (content as Content) : undefined
  } catch {
    return undefined
  }
}

/** Tells the server that the user has seen a message: it does not come again. */
export const confirmMessage = (id: string) =>
  void post('/client/basePopMessage/confirmSendMessage', { id }, 'wutip')

/**
 * The waiting messages of a kind ("6") or of several ("3,4,5"). One that can't be shown is confirmed at once: it
 * would stand before all later ones for ever.
 */
export async function waitingMessages<Content>(popType: string): Promise<WaitingMessage<Content>[]> {
  const messages = (await basePopMessage(popType)) ?? []
  return messages.flatMap((message) => {
    const param = readParam<Content>(message.param)
    if (param) return { ...message, param }
    confirmMessage(message.id)
    return []
  })
}
