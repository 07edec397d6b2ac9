import { hasDispatchFee } from '@/foundation/records/bookWarehouse'
import { isSelfDelivered, isShareIn, type BookShare } from '@/sharing/shared/bookShare'

/** The keeper's view of an order also names the kind of its pavilion. */
export type CardShare = BookShare & { warehouseType?: string | number | null }

export const stepNames = {
  missing: '用户未送达',
  receive: '用户送达',
  check: '核验',
  revise: '修改',
  audit: '审核',
  label: '打签',
  shelve: '上架',
}
export type Step = keyof typeof stepNames

/** What the keeper can do with an order, in the order of the buttons. */
export function nextSteps(share: CardShare | undefined): Step[] {
  if (isShareIn(share, 'waiting', 'delivered'))
    return isSelfDelivered(share) && !hasDispatchFee(share) ? ['receive'] : []
  if (isShareIn(share, 'droppedOff')) return isSelfDelivered(share) ? ['missing', 'receive'] : ['missing']
  if (isShareIn(share, 'received')) return ['check']
  if (isShareIn(share, 'checkSaved', 'checkRejected')) return ['revise']
  if (isShareIn(share, 'checkCommitted')) return ['audit']
  if (isShareIn(share, 'audited')) return ['label']
  return isShareIn(share, 'labelled') ? ['shelve'] : []
}
