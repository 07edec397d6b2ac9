import { getData, success } from '@/foundation/request'
import type { BookShare } from '@/sharing/shared/bookShare'

/** The keeper's view of a share order; undefined after a failure, and for a reply without a record. */
export async function keeperShare(shareId: string): Promise<BookShare | undefined> {
  const reply = await getData<BookShare>('/client/applet/bookShare/detail', { shareId })
  return (success(reply) && reply.data) || undefined
}
