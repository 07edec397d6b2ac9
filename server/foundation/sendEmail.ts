import { post, refuse } from '../framework/routes'
import { sendCode } from './shortMessage'

post('/client/sendEmail/sendEmailByCardExpireTime', ({ server, fields: { email } }) => {
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) refuse('请填写正确的邮箱')
  sendCode(server, email)
})
