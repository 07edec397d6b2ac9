import { get } from '../framework/routes'

get('/client/userHome/queryUserByShareBookNo', ({ db, user: _user, fields }) => {
  const found = db.users.find(({ shareBookNo }) => shareBookNo === fields.shareBookNo)
  return found && { userId: found.userId, nickname: found.userName, userImage: found.userImage }
})
