// What users change of their own account; the profile itself is read in foundation/userHome.ts.
import { isMobile, jiaoyan } from '@/foundation/place/addressRules'
import { isLoanIn } from '@/loans/shared/loanStatus'
import { checkCode } from '../foundation/shortMessage'
import { get, post, refuse } from '../framework/routes'

post('/client/userHome/updateUserInfo', ({ db, user, fields: { nickname, email, userImage, code } }) => {
  if (nickname && !/^[\u4e00-\u9fff\w]{2,12}$/.test(nickname)) refuse('用户名只能是2～12个中文、英文或数字')
  if (email && !jiaoyan('email').test(email)) refuse('请输入正确的邮箱')
  if (code && db.users.some((other) => other !== user && other.wechatId === code))
    refuse('该微信已绑定其他账号')
  user.userName = nickname || user.userName
  user.email = email || user.email
  user.userImage = userImage || user.userImage
  user.wechatId = code || user.wechatId
})

post('/client/userHome/updatePhone', ({ db, server, user, fields: { mobile, code } }) => {
  if (!isMobile(mobile)) refuse('请填写11位正确的手机号')
  if (db.users.some((other) => other.mobile === mobile)) refuse('该手机号已绑定其他账号')
  checkCode(server, mobile, code)
  user.mobile = mobile
})

export const deletedName = '已注销用户'

/** The record stays, without a way to log in, because orders and posts refer to it. */
get('/client/userHome/userLogOff', ({ db, user }) => {
  const open = db.orderLoans.filter((order) => !isLoanIn(order, 'cancelled', 'notFound', 'done'))
  if (open.some(({ userId }) => userId === user.userId)) refuse('存在未完成的借阅单', '002009')
  const nobody = { mobile: '', email: '', wechatId: '', appleId: '', userImage: '', introduction: '' }
  Object.assign(user, nobody, { userName: deletedName })
})

// Tokens carry no session here, so there is nothing to end.
post('/client/loginOut', ({ user }) => void user)
