import { levels } from '@/organisations/people/person'
import { records, type Db } from '../framework/records'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { isKeeperOf, keeperOf } from '../management/keepers'
import type { User } from '../records/users'
import { assignPavilions, personOf } from './members'

declare module '../framework/records' {
  interface Db {
    /** The user who is a pavilion's super administrator, by its code. */
    pavilionSupers: Record<string, string>
  }
}

records('pavilionSupers', (db) =>
  Object.fromEntries(db.pavilions.map(({ warehouseCode }) => [warehouseCode, 'K2001'])),
)

const path = '/client/applet/warehouseAccess'

const isSuper = (db: Db, { userId }: User, warehouseCode: string) =>
  db.pavilionSupers[warehouseCode] === userId

const staffOf = (db: Db, warehouseCode: string) => db.users.filter((user) => isKeeperOf(user, warehouseCode))

/** The request's pavilion code; refuses everybody but that pavilion's super administrator. */
function managed({ db, user, fields: { warehouseCode } }: Call) {
  keeperOf(db, user, warehouseCode)
  return isSuper(db, user, warehouseCode) ? warehouseCode : refuse('仅书阁超级管理员可操作')
}

function colleague(db: Db, warehouseCode: string, userId: string) {
  const user =
    staffOf(db, warehouseCode).find((one) => one.userId === userId) ?? refuse('该用户不是书阁管理员')
  return isSuper(db, user, warehouseCode) ? refuse('不能对超级管理员进行此操作') : user
}

get(`${path}/state`, ({ db, user, fields: { warehouseCode } }) => {
  keeperOf(db, user, warehouseCode)
  return { canManageAdmins: isSuper(db, user, warehouseCode) }
})

get(`${path}/people`, ({ db, user, fields }) => {
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  const rows = staffOf(db, warehouseCode)
    .filter(({ userName }) => userName.includes(fields.userName))
    .map((one) => ({
      ...personOf(db, one.userId),
      adminLevel: isSuper(db, one, warehouseCode) ? levels.superAdmin : levels.admin,
    }))
    .sort((one, other) => one.adminLevel - other.adminLevel)
  return paged(rows, fields)
})

get(`${path}/searchUser`, (call) => {
  managed(call)
  const { db, fields } = call
  return db.users
    .filter((one) => one.shareBookNo === fields.shareBookNo)
    .map((one) => personOf(db, one.userId))
})

post(`${path}/addAdmin`, (call) => {
  const warehouseCode = managed(call)
  const added = call.db.users.find(({ userId }) => userId === call.fields.userId) ?? refuse('用户不存在')
  if (isKeeperOf(added, warehouseCode)) refuse('该用户已是书阁管理员')
  assignPavilions(call.db, added.userId, [warehouseCode], [])
})

post<{ userIds?: string[] }>(`${path}/removeAdmin`, (call) => {
  const warehouseCode = managed(call)
  const removed = (call.body.userIds ?? []).map((userId) => colleague(call.db, warehouseCode, userId))
  if (!removed.length) refuse('请选择人员')
  if (removed.some(({ keeps }) => keeps.includes('-1'))) refuse('不能删除管理全部书阁的人员')
  for (const { userId } of removed) assignPavilions(call.db, userId, [], [warehouseCode])
})

post(`${path}/transferSuper`, (call) => {
  const warehouseCode = managed(call)
  call.db.pavilionSupers[warehouseCode] = colleague(call.db, warehouseCode, call.fields.userId).userId
})
