import { getData, success } from '@/foundation/request'
import type { BookShare } from '@/sharing/shared/bookShare'

export const askKeeperShare = (shareId: string) =>
  getData<BookShare>('/client/applet/bookShare/detail', { shareId })

/** The keeper's view of a share order; undefined after a failure, and for a reply without a record. */
export async function keeperShare(shareId: string): Promise<BookShare | undefined> {
  const reply = await askKeeperShare(shareId)
  return (success(reply) && reply.data) || undefined
}
