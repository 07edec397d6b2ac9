import { randomInt } from 'node:crypto'
import { loginTypes, type LoginType } from '@/foundation/login/loginTypes'
import { countInvitation } from '../account/userMessengerGrade'
import { likeTask } from '../campaigns/activityPlan'
import type { Db } from '../framework/records'
import { post, refuse } from '../framework/routes'
import type { LocalServer } from '../index'
import { newUser, type User } from '../records/users'
import { giveCoupon } from '../records/vouchers'
import { checkCode } from './shortMessage'

/** The field by which each way of logging in finds its user. */
const ways = {
  [loginTypes.phone]: 'mobile',
  [loginTypes.wechat]: 'wechatId',
  [loginTypes.apple]: 'appleId',
} as const

post('/client/login', ({ db, server, fields }) => {
  const { loginType, accounts, authData, identifyToken } = fields
  const way = ways[Number(loginType) as LoginType] ?? refuse('暂不支持该登录方式')
  const identity = way === 'appleId' ? identifyToken : accounts
  if (!identity) refuse('登录信息不完整')

  let user = db.users.find((known) => known[way] === identity)
  if (way === 'mobile') checkCode(server, accounts, authData)
  if (way === 'appleId' && !user) {
    // A first sign-in with Apple names no phone; the app asks for one and sends the same again.
    if (!accounts) return {}
    checkCode(server, accounts, authData)
    user = db.users.find(({ mobile }) => mobile === accounts)
    if (user) user.appleId = identity
  }
  if (user) return loginRecord(server, user)

  const mobile = way === 'wechatId' ? '' : accounts
  const userId = `U${mobile || `W${db.users.length}${randomInt(1000, 10000)}`}`
  const added = newUser({
    userId,
    mobile,
    userName: `书友${mobile.slice(-4) || randomInt(1000, 10000)}`,
    [way]: identity,
  })
  db.users.push(added)
  countInvitation(db, added, fields.inviterShareBookNo)
  const task = likeTask(db, fields.prizeId)
  return {
    ...loginRecord(server, added),
    couponInfoResult: giveCoupon(db, { userId, name: '新人阅读券', limitSmall: 10 }),
    ...(task && { userJoinActivity: task }),
  }
})

function loginRecord(server: LocalServer, user: User) {
  const { userId, mobile, userName, userImage, shareBookNo, wechatId } = user
  return {
    userId,
    token: server.tokens.write({ userId, mobile, userName }),
    sid: `S${userId}`,
    shareBookNo,
    nickname: userName,
    userImage,
    mobile,
    wechatId,
  }
}

/** People to log in as: who it is and the phone number. The code appears on the screen and on the terminal. */
export const loginHints = (db: Db) => [
  { who: '读者、共享者、书房主人 林间', mobile: db.users[0]!.mobile },
  { who: '书阁店长、组织管理员', mobile: db.users.find(({ keeps }) => keeps.includes('-1'))!.mobile },
]

/** What a login leaves in the app's storage; for tests and pictures that start logged in. */
export function storageAfterLogin(server: LocalServer, as: string) {
  const { users } = server.db
  const user =
    as === 'reader'
      ? users[0]!
      : as === 'keeper'
        ? users.find(({ keeps }) => keeps.includes('-1'))!
        : (users.find(({ mobile, userId }) => mobile === as || userId === as) ??
          refuse(`nobody called "${as}"`))
  const record = loginRecord(server, user)
  const userMessage = { ...record, nickName: record.nickname }
  return {
    userMessage,
    token: record.token,
    userId: record.userId,
    sid: record.sid,
    loginType: loginTypes.phone,
  }
}
