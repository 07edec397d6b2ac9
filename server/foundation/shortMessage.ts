import { randomInt } from 'node:crypto'
import { isMobile } from '@/foundation/place/addressRules'
import { post, refuse } from '../framework/routes'
import type { LocalServer } from '../index'

post('/client/shortMessage/sendShortMessage', ({ server, fields: { mobile } }) => {
  if (!isMobile(mobile)) refuse('请填写11位正确的手机号')
  sendCode(server, mobile)
})

/** Sends a code to a phone number or an e-mail address. */
export function sendCode(server: LocalServer, to: string) {
  const code = String(randomInt(100000, 1000000))
  server.sentCodes[to] = code
  server.timers.after(5 * 60, () => server.sentCodes[to] === code && delete server.sentCodes[to])
  server.log(`Code to ${to}: ${code}`)
  server.streams.tell({
    kind: 'sms',
    mobile: to,
    text: `【Pagora】您的验证码是 ${code}，5分钟内有效，请勿告诉他人。`,
  })
}

/** Refuses a code that was not sent to this number or address, is too old or was used before. */
export function checkCode(server: LocalServer, to: string, code: string) {
  if (!code || server.sentCodes[to] !== code) refuse('验证码错误或已失效')
  delete server.sentCodes[to]
}
