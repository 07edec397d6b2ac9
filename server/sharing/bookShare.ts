import { paidBy } from '@/foundation/pay/payMethods'
import { isShareIn } from '@/sharing/shared/shareRules'
import { get, paged, post, refuse } from '../framework/routes'
import { isAdminOf } from '../organisations/members'
import { pay } from '../payment/pay'
import { copyOf } from '../records/copies'
import { titleOf } from '../records/titles'
import { shareRow } from '../records/shares'
import { categoryStatusOf } from './sharedCopies'
import { cancel, dropOff, lapse, ownShare, sendOff } from './shareSteps'

get('/client/bookShare/detail', (call) => shareRow(call.db, ownShare(call)))

get('/client/bookShare/query', ({ db, user, fields }) =>
  paged(
    db.bookShares
      .filter(({ ownerId }) => ownerId === user.userId)
      .sort((one, other) => other.createTime.localeCompare(one.createTime))
      .map((share) => shareRow(db, lapse(share))),
    fields,
  ),
)

get('/client/bookShare/userConfirmShareBookArrive', (call) =>
  dropOff(ownShare(call), call.fields.shareImage, call.fields.userReceivedRemark),
)

post('/client/bookShare/concelShare', (call) =>
  cancel(ownShare(call), call.fields.reasion || refuse('请填写取消原因')),
)

/** The freight of a courier order: WeChat's prepay record, or the payment from the balance. */
for (const [path, payMethod] of [
  ['/client/bookShare/bookShareDealPay', paidBy.wechat],
  ['/client//bookShare/bookShareRemainingPay', paidBy.balance],
] as const)
  post(path, (call) => {
    const share = ownShare(call)
    return pay(call, {
      subject: '共享运费',
      about: { kind: 'share', orderId: share.id },
      payMethod,
      amount: share.transFee,
      isOpen: () => isShareIn(share, 'freightDue'),
      onPaid: () => sendOff(call.server, share),
    })
  })

/** Each finished check is told once. */
get('/client/bookShare/queryShareVerifySuccessRemind', ({ db, user }) => {
  const checked = db.bookShares.filter(
    (share) => share.ownerId === user.userId && isShareIn(share, 'shared') && !share.told,
  )
  for (const share of checked) share.told = true
  return checked.map((share) => shareRow(db, share))
})

get('/client/bookShare/bookItemDetail', ({ db, fields: { itemId } }) => {
  const copy = copyOf(db, itemId)
  if (!copy) return
  const title = titleOf(db, copy.categoryId)!
  const {
    categoryName,
    author,
    smallImgId,
    frontImgId,
    contentIntroduction,
    rent,
    discount,
    defaultDiscount,
  } = title
  return {
    categoryName,
    author,
    smallImgId,
    frontImgId,
    contentIntroduction,
    rent,
    discount,
    defaultDiscount,
    categoryStatus: categoryStatusOf(db, copy),
    borrowingTimes: copy.loanTimes,
    ...copy,
  }
})

/** The user's own figures, or those of the current organisation for its administrators. */
get('/client/bookShare/total', ({ db, user: { userId }, fields: { organizeId } }) => {
  const forOrganize = isAdminOf(db, userId, organizeId)
  const orders = db.bookShares.filter((share) =>
    forOrganize ? share.organizeId === organizeId : share.ownerId === userId,
  )
  const shared = db.copies.filter(({ shareId, shareUserId }) =>
    forOrganize ? orders.some(({ id }) => id === shareId) : shareUserId === userId,
  )
  return {
    myShareBookNo: shared.length,
    shareOrderNo: orders.length,
    myBookShareTimes: shared.reduce((sum, { loanTimes }) => sum + loanTimes, 0),
  }
})
