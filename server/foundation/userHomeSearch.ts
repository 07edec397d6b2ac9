import { get } from '../framework/routes'
import { memberOf } from '../organisations/members'

get('/client/userHome/queryUserByShareBookNo', ({ db, user: _user, fields }) => {
  const found = db.users.find(({ shareBookNo }) => shareBookNo === fields.shareBookNo)
  if (!found) return
  const joinMemberType = memberOf(db, found.userId, fields.organizeId) ? 2 : 1
  return { userId: found.userId, nickname: found.userName, userImage: found.userImage, joinMemberType }
})
