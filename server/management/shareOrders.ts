// Share orders before their check: the keeper creates one for an owner, or says whether its books have come.
import { bookLimits } from '@/sharing/shared/shareRules'
import { get, paged, post, refuse } from '../framework/routes'
import type { User } from '../records/users'
import * as steps from '../sharing/shareSteps'
import { keptShare, ownOrder } from './bookShareCheck'
import { needKeeper } from './keepers'

post('/client/applet/bookShare/receivedBook', (call) => steps.receive(keptShare(call)))

post('/client/applet/bookShare/unReceivedBook', (call) =>
  steps.reportMissing(keptShare(call), call.fields.unReceivedReason || refuse('请填写未送达原因')),
)

post('/client/applet/bookShare/add', (call) => {
  const share = ownOrder(call)
  const shareBookNo = Number(call.fields.shareBookNo)
  if (!Number.isInteger(shareBookNo) || shareBookNo < bookLimits.min || shareBookNo > bookLimits.max)
    refuse('共享图书数量错误')
  steps.receive(Object.assign(share, { shareBookNo }))
  call.db.bookShares.push(share)
  return { id: share.id, warehouseId: share.warehouseId }
})

get('/client/applet/userOrganize/query', ({ db, user, fields }) => {
  needKeeper(user)
  return paged(
    db.organizes.map(({ id, organizeName }) => ({ id, organizeName })),
    fields,
  )
})

const found = ({ userId, userName, userImage }: User) => ({ userId, nickname: userName, userImage })

get('/client/applet/user/detail', ({ db, user, fields }) => {
  needKeeper(user)
  const other = db.users.find(({ userId }) => userId === fields.userId) ?? refuse('用户不存在')
  return { ...found(other), shareBookNo: other.shareBookNo }
})

get('/client/applet/user/queryUserByShareBookNo', ({ db, user, fields }) => {
  needKeeper(user)
  const other = db.users.find(({ shareBookNo }) => shareBookNo === fields.shareBookNo)
  return other && found(other)
})
