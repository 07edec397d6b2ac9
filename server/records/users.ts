/*
 * Keeps the people of the program and the account of money, beans and deposit that belongs to
 * each. Users are seeded first in dependency, since the accounts are made by walking through them.
 * Both kinds can also appear later: financeOf opens an account at the first request, and
 * userOfToken puts back a user whom a token still names. Both return the stored object itself, so
 * a change made by a caller stays in the records.
 */
import { vipStatus } from '@/foundation/records/vipStatus'
import { randomOf } from '../framework/random'
import { records, type Db } from '../framework/records'
import { daysFromNow } from '../framework/time'
import type { TokenOwner } from '../framework/token'

declare module '../framework/records' {
  interface Db {
    users: User[]
    finances: UserFinance[]
  }
}

export interface User {
  userId: string
  /** The public number that stands on every shared link. */
  shareBookNo: string
  userName: string
  userImage: string
  mobile: string
  email: string
  introduction: string
  backgroundImage: string
  wechatId: string
  appleId: string
  /** See `vipStatus`. */
  vipStatus: 1 | 2 | 3
  vipEndTime: string
  /** The plan that is or was held. */
  vipInfoId: string
  /** Knowledge points. */
  point: number
  environmentProtectionPoint: number
  registerTime: string
  /** The pavilions that this user keeps, by code; "-1" stands for all. */
  keeps: string[]
}

interface UserFinance {
  userId: string
  /** Spendable are `remaining` and `donation` together. */
  remaining: number
  donation: number
  deposit: number
  /**
   * A part of `deposit`, not an addition to it: a payment whose refund is under way counts in
   * both.
   */
  depositFrozen: number
  /** The incomes so far, which may be withdrawn, and how much of them has been. */
  withdrawal: number
  alreadyWithdrawal: number
  /** 100 to one yuan */
  shareBean: number
}

/**
 * `userId` has no default and must come from `given`, which is spread last and overrules
 * everything else. A key that is present but undefined would overrule its default too.
 */
export function newUser(given: Partial<User> & Pick<User, 'userId'>): User {
  return {
    shareBookNo: String(randomOf(given.userId).int(10000000, 99999999)),
    userName: '',
    userImage: '',
    mobile: '',
    email: '',
    introduction: '',
    backgroundImage: '',
    wechatId: '',
    appleId: '',
    vipStatus: vipStatus.never,
    vipEndTime: '',
    vipInfoId: '',
    point: 0,
    environmentProtectionPoint: 0,
    registerTime: daysFromNow(0),
    keeps: [],
    ...given,
  }
}

/**
 * The position decides the id, pictures and mobile number: the fifth reader becomes U1005 with
 * avatar-5 and scene-5. Add new readers at the end, since other seeds refer to fixed ids such as
 * U1001 and U1011.
 */
const readers: [name: string, introduction: string][] = [
  ['林间', '一页一页，慢慢读。'],
  ['阿木', '周末开着小书房，欢迎来坐。'],
  ['南风', '在地铁上读完了大半个书架。'],
  ['青禾', '种菜、煮茶、读闲书。'],
  ['小满妈妈', '和女儿一起，每晚一个故事。'],
  ['晚舟', '偏爱旧书里的批注。'],
  ['老周', '退休教师，书比茶浓。'],
  ['知夏', '写一点字，也读一点诗。'],
  ['石榴', '正在补小时候没读完的书。'],
  ['江上', '俄国小说爱好者。'],
  ['苏苏', '拍照、散步、逛书阁。'],
  ['阿远', '读书慢，忘得快，乐此不疲。'],
]

/**
 * Matched by name, so a reader renamed in the list above loses the membership unless the name
 * changes here as well.
 */
function membershipOf(userName: string): Partial<User> {
  if (userName === '南风')
    return { vipStatus: vipStatus.running, vipEndTime: daysFromNow(120), vipInfoId: 'VIP365' }
  if (userName === '晚舟')
    return { vipStatus: vipStatus.lapsed, vipEndTime: daysFromNow(-20), vipInfoId: 'SVIP90' }
  // Spreading an empty object leaves newUser's defaults, a user who was never a member.
  return {}
}

records('users', (_db, random) => [
  ...readers.map(([userName, introduction], index) =>
    newUser({
      userId: `U${1001 + index}`,
      userName,
      introduction,
      userImage: `avatar-${index + 1}`,
      backgroundImage: `scene-${index + 1}`,
      mobile: `138000000${String(index + 1).padStart(2, '0')}`,
      email: index === 0 ? 'linjian@example.com' : '',
      // The person whom the desk's sign-in services offer.
      wechatId: index === 0 ? 'wechat-desk' : '',
      appleId: index === 0 ? 'apple-desk' : '',
      ...membershipOf(userName),
      point: random.int(20, 900),
      environmentProtectionPoint: random.int(1, 60),
      registerTime: daysFromNow(-random.int(60, 900)),
    }),
  ),
  newUser({
    userId: 'K2001',
    userName: '陈店长',
    userImage: 'avatar-21',
    mobile: '13900000001',
    keeps: ['-1'],
  }),
  newUser({
    userId: 'K2002',
    userName: '小鹿',
    userImage: 'avatar-22',
    mobile: '13900000002',
    keeps: ['004', '009'],
  }),
])

// The first user gets fixed sums, 128.5 and 20 yuan with 860 beans, and the others random ones.
// Amounts are drawn in hundredths and divided by 100, so they have at most two decimals. Pavilion
// keepers get an account as well.
records('finances', (db, random) =>
  db.users.map(({ userId }, index) => ({
    ...emptyFinance(userId),
    remaining: index ? random.int(0, 20000) / 100 : 128.5,
    donation: index ? random.pick([0, 0, 10]) : 20,
    shareBean: index ? random.int(0, 3000) : 860,
  })),
)

/**
 * A const arrow cannot be used before this line has run. The seed above may name it because it
 * does so inside a callback, which must run after the module has loaded.
 */
const emptyFinance = (userId: string): UserFinance => ({
  userId,
  remaining: 0,
  donation: 0,
  deposit: 0,
  depositFrozen: 0,
  withdrawal: 0,
  alreadyWithdrawal: 0,
  shareBean: 0,
})

/**
 * Finds the account or opens an empty one, so callers needn't check for its absence. Merely asking
 * about an unknown id adds an account to `db.finances`.
 */
export function financeOf(db: Db, userId: string) {
  let finance = db.finances.find((account) => account.userId === userId)
  if (!finance) db.finances.push((finance = emptyFinance(userId)))
  return finance
}

/** What other readers see beside a post. */
export function faceOf(db: Db, userId: string) {
  // An id without a user gives an empty name and picture instead of an error.
  const { userName = '', userImage = '' } = db.users.find((user) => user.userId === userId) ?? {}
  return { userId, userName, userImage }
}

/** The owner of a token; one who registered before the records were made anew comes back. */
export function userOfToken(db: Db, owner: TokenOwner | undefined) {
  // No token owner, no user: the caller gets undefined and nothing is stored.
  if (!owner) return
  const known = db.users.find(({ userId }) => userId === owner.userId)
  if (known) return known
  // Starts over with defaults for whatever the token doesn't carry. Storing the user lets the next
  // call with this token find the same one.
  const returned = newUser(owner)
  db.users.push(returned)
  return returned
}
