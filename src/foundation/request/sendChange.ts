import { detours, type Reply } from '.'

/** Personal-study paths report a missing answer as a reply of their own. */
export const isLost = (reply: Reply | undefined) => !reply || reply.resultCode === 'NETWORK_ERROR'

/**
 * Sends a request that changes something. `lost`: no answer came, and the change may have been made. Who was led to log
 * in or to choose a region has been refused, although there is no reply then either.
 */
export async function sendChange<T>(send: () => Promise<Reply<T> | undefined>) {
  const before = detours
  const reply = await send()
  return { reply, lost: isLost(reply) && detours === before }
}
