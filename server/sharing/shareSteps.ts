/**
 * The life of a share order: each move is one function, which refuses an order in another state. Who may make the
 * move is for the handler to check (`ownShare`, `keeperOf`).
 *
 *   brought:  waiting → dropOff → receive, or reportMissing → waiting
 *   courier:  waiting → weigh → sendOff (freight paid) → receive
 *   check:    saveCheck → commitCheck → passAudit or rejectAudit → label → shelve → endSharing
 */
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { subsidyOf } from '@/sharing/create/form/estimates'
import {
  dropOffDeadline,
  isByCourier,
  isSelfDelivered,
  isShareIn,
  shareOrderStatus,
  type ShareState,
} from '@/sharing/shared/shareRules'
import { orderNumber } from '../framework/ids'
import type { Db } from '../framework/records'
import { refuse, type Call } from '../framework/routes'
import { timeText } from '../framework/time'
import type { LocalServer } from '../index'
import { copyStatus } from '../records/copies'
import { pavilionOf } from '../records/pavilions'
import { makeShare, parcelOf, type BookShare } from '../records/shares'
import { makeUnQualified } from '../records/unQualified'
import { addBeans, addToBalance, nameTypes } from '../wallet/ledger'

const courierSeconds = 30

function move(share: BookShare, from: ShareState[], to: ShareState, refusal = '当前状态不可进行此操作') {
  if (!isShareIn(share, ...from)) refuse(refusal)
  share.status = shareOrderStatus[to]
}

/** Cancels the order when its books were not brought in time. */
export function lapse(share: BookShare) {
  if (isSelfDelivered(share) && isShareIn(share, 'waiting') && dropOffDeadline(share) < Date.now())
    cancel(share, '超时未送书')
  return share
}

/** The caller's own order, by the request's `shareId`. */
export const ownShare = ({ db, user, fields }: Call) =>
  lapse(
    db.bookShares.find(({ id, ownerId }) => id === fields.shareId && ownerId === user.userId) ??
      refuse('共享订单不存在'),
  )

export function create(server: LocalServer, given: Parameters<typeof makeShare>[1]) {
  const share = makeShare(server.db, given)
  server.db.bookShares.push(share)
  if (isByCourier(share)) {
    Object.assign(share, { expressCompany: '京东快递', expressOrderId: `JD${orderNumber()}` })
    server.timers.after(courierSeconds, () => isShareIn(share, 'waiting') && weigh(share))
  }
  return share
}

export function cancel(share: BookShare, reason: string) {
  move(share, ['waiting'], 'cancelled', '当前订单不可取消')
  share.cancelReason = reason
}

export function dropOff(share: BookShare, shareImage: string, userReceivedRemark: string) {
  move(share, isSelfDelivered(share) ? ['waiting'] : [], 'droppedOff', '当前订单不可送书')
  Object.assign(share, { shareImage, userReceivedRemark })
}

export function weigh(share: BookShare) {
  move(share, ['waiting'], 'freightDue')
  const { bookWeight, transFee } = parcelOf(Math.round(share.shareBookNo * 3.5) / 10)
  Object.assign(share, { bookWeight, transFee })
}

export function sendOff(server: LocalServer, share: BookShare) {
  move(share, ['freightDue'], 'inTransit')
  server.timers.after(courierSeconds, () => isShareIn(share, 'inTransit') && receive(share))
}

export function receive(share: BookShare) {
  move(share, ['waiting', 'inTransit', 'delivered', 'droppedOff', 'taken'], 'received')
  share.unReceivedReason = ''
}

export function reportMissing(share: BookShare, reason: string) {
  move(share, ['droppedOff'], 'waiting')
  share.unReceivedReason = reason
}

/** The whole check as it stands now; `makeCopy` makes the copy for a new good book. */
export type Check = Pick<BookShare, 'qualifieds' | 'unqualified'> &
  Partial<Pick<BookShare, 'checkAccount' | 'childrenBookNum' | 'otherBookNum' | 'qualifiedAdditionalNum'>>

export function saveCheck(share: BookShare, check: Check) {
  move(share, ['received', 'checkSaved', 'checkRejected'], 'checkSaved')
  Object.assign(share, check, { checkQualifiedNo: check.qualifieds.length })
}

export function commitCheck(share: BookShare, check: Check) {
  saveCheck(share, check)
  move(share, ['checkSaved'], 'checkCommitted')
}

export function rejectAudit(share: BookShare, reason: string) {
  move(share, ['checkCommitted'], 'checkRejected')
  share.verifyReasion = reason
}

/** Readers get the subsidy for books that they send, or bring to a public pavilion that pays one. */
export function earnsSubsidy(db: Db, organizeId: string, broughtTo = '') {
  const pavilion = pavilionOf(db, broughtTo)
  const pays = !pavilion || (!isMembersOnly(pavilion) && Number(pavilion.shareBookSubsidyAmount) > 0)
  return pays && !organizeId
}

/**
 * The sharer gets beans and the subsidy for the good books and decides on the rejected ones; without a good book the
 * check fails.
 */
export function passAudit(db: Db, share: BookShare) {
  move(share, ['checkCommitted'], share.qualifieds.length ? 'audited' : 'checkFailed')
  share.verifyTime = timeText()
  db.unQualified.push(...share.unqualified.map((row) => makeUnQualified(db, share, row)))
  const beans = share.qualifieds.length * Number(db.parameters.shareBeanShareBookCount)
  if (beans) addBeans(db, share.ownerId, beans, '共享图书')
  if (earnsSubsidy(db, share.organizeId, isSelfDelivered(share) ? share.warehouseId : '')) {
    const subsidy = Math.round(subsidyOf(db.parameters, share.qualifieds.length) * 100) / 100
    addToBalance(db, share.ownerId, subsidy, {
      kind: 'share',
      orderId: share.id,
      nameType: nameTypes.subsidy,
    })
  }
}

/** A pavilion's own books need no audit: the first save makes the order, which takes rows until it is shelved. */
export function enterOwnBooks(db: Db, share: BookShare, check: Check, state: 'audited' | 'labelled') {
  const isNew = !db.bookShares.includes(share)
  move(share, isNew ? ['waiting'] : ['audited', 'labelled'], state)
  const count = check.qualifieds.length
  Object.assign(share, check, { shareBookNo: count, checkQualifiedNo: count, verifyTime: timeText() })
  if (isNew) db.bookShares.push(share)
}

export const label = (share: BookShare) => move(share, ['audited', 'labelled'], 'labelled')

/** A copy for which no lattice was reserved goes into the pavilion's first. */
export function shelve(db: Db, share: BookShare) {
  move(share, ['labelled'], 'shared')
  const first = db.lattices.find(({ warehouseCode }) => warehouseCode === share.warehouseId)
  for (const copy of share.qualifieds.splice(0)) {
    const latticeId = copy.latticeId || (first?.latticeCode ?? '')
    db.copies.push(Object.assign(copy, { status: copyStatus.onShelf, latticeId, shareTime: timeText() }))
  }
}

/** Call it when a copy has left for good: the order ends with its last one. */
export function endSharing(db: Db, shareId: string | undefined) {
  const share = db.bookShares.find(({ id }) => id === shareId)
  const left = db.copies.some((copy) => copy.shareId === shareId && copy.status !== copyStatus.offShelf)
  if (share && !left && isShareIn(share, 'shared')) move(share, ['shared'], 'ended')
}
