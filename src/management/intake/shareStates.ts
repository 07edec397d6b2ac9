// A share order's states as keepers read them; the sharer's names are those of `<status-badge kind="share">`.
import { statusTone, type Code } from '@/foundation/status/statusNames'
import { isSelfDelivered, type BookShare } from '@/sharing/shared/bookShare'
import { isInternal } from '../common/pavilionContext'

/** Where the state is shown: on an order's own pages, in the list of orders, or in the list for shelving. */
export type ShareView = 'order' | 'list' | 'shelving'

/** By status: the name and the badge, 1 ended, 3 under way, 4 finished. */
type States = Record<string, [name: string, badge: Code]>

const states: States = {
  0: ['待支付', 3],
  1: ['已支付', 3],
  2: ['待取书', 3],
  3: ['待核验', 3],
  4: ['待提交', 3],
  5: ['待审核', 3],
  6: ['已驳回', 3],
  7: ['待打签', 3],
  8: ['待上架', 3],
  9: ['共享中', 4],
  10: ['共享结束', 1],
  11: ['已取消', 1],
  12: ['核验失败', 1],
  13: ['已送达', 4],
  14: ['用户送达', 4],
  15: ['已取书', 4],
}

const inView: Record<ShareView, States> = {
  order: {},
  list: { 2: ['待送书', 3] },
  shelving: { 2: ['待取/送书', 3], 6: ['已驳回', 1], 14: ['待取书', 3], 15: ['已取书', 3] },
}
const selfDelivered: States = { 2: ['待自送', 3] }
const internal: States = { 9: ['已上架', 4], 10: ['已下架', 1] }

/** The name of an order's state and the classes of its badge; the name is empty for an unknown state. */
export function keeperShareState(share: Partial<BookShare> | null | undefined, view: ShareView = 'order') {
  const [name = '', badge] =
    {
      ...states,
      ...inView[view],
      ...(view !== 'shelving' && isSelfDelivered(share) && selfDelivered),
      ...(isInternal() && internal),
    }[String(share?.status)] ?? []
  return { name, tone: statusTone(badge) }
}
