import { get } from '../framework/routes'
import { memberOf } from '../organisations/members'

get('/client/userHome/queryUserByShareBookNo', ({ db, user: _user, fields }) => {
  const found = db.users.find(({ shareBookNo }) => shareBookNo === fields.shareBookNo)
  if (!found) return
  const isMember = !!memberOf(db, found.userId, fields.organizeId)
  return {
    userId: found.userId,
    nickname: found.userName,
    userImage: found.userImage,
    joinMemberType: isMember ? 2 : 1,
  }
})
