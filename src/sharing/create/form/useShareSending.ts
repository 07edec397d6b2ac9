import { useAction } from '@/foundation/async/useAction'
import { momentOf } from '@/foundation/format/dates'
import { success } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { setStorage } from '@/phone/storage'
import { onShow, replacePage, topPage, usePage } from '@/runtime/pages'
import { addShare, isShareIn, queryShares, type BookShare, type NewShare } from '../../shared/bookShare'

const clockTolerance = 60_000

/** Sends the form's order once, and puts its status page in the form's place. */
export function useShareSending() {
  const page = usePage()
  let made: { shareId?: string } | undefined
  /** An order whose answer never came; the server may have made it. */
  let lost: (NewShare & { sentAt: number }) | undefined

  const isLost = (share: BookShare) =>
    isShareIn(share, 'waiting') &&
    share.warehouseId === lost?.warehouseCode &&
    Number(share.shareBookNo) === lost?.shareBookNo &&
    Number(share.collectType) === lost.collectType &&
    momentOf(share.createTime) > lost.sentAt - clockTolerance

  async function make(order: NewShare) {
    if (lost) {
      const shares = rowsOf(await queryShares(1))
      if (!shares) return
      const found = shares.find(isLost)
      if (found) return { shareId: found.id }
    }
    const sentAt = Date.now()
    const reply = await addShare(order)
    lost = reply ? undefined : { ...order, sentAt }
    return success(reply) ? (reply.data ?? {}) : undefined
  }

  function moveOn() {
    if (!made || topPage() !== page) return
    if (made.shareId) return replacePage('/pagesshare/pages/shareOrderResult', { shareId: made.shareId })
    setStorage('hehe', '3')
    return replacePage('/pagesshare/pages/index')
  }
  // The answer may have come while another page lay on top.
  onShow(moveOn)

  return useAction(async (order: NewShare) => {
    made ??= await make(order)
    await moveOn()
  })
}
