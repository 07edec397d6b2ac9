import { records, type Db } from '../framework/records'
import { get, post, refuse } from '../framework/routes'
import { isKeeperOf } from '../management/keepers'
import { pavilionOf } from '../records/pavilions'
import type { User } from '../records/users'
import type { WarehouseMember } from './warehouseAccess'

declare module '../framework/records' {
  interface Db {
    organizes: UserOrganize[]
  }
}

export interface UserOrganize {
  id: string
  organizeName: string
  introduction: string
}

records('organizes', (db) =>
  db.pavilions
    .filter(({ warehouseType }) => warehouseType === 4)
    .map(({ ownerId, warehouse }) => ({ id: ownerId, organizeName: warehouse, introduction: '' })),
)

const organizeOf = (db: Db, id: string) => db.organizes.find((one) => one.id === id) ?? refuse('组织不存在')

/** The organisation's pavilions; refuses everybody who keeps none of them. */
export function administered(db: Db, user: User, organizeId: string) {
  const pavilions = db.pavilions.filter(({ ownerId }) => ownerId === organizeId)
  if (!pavilions.some(({ warehouseCode }) => isKeeperOf(user, warehouseCode))) refuse('您不是该组织的管理员')
  return pavilions
}

get('/client/userOrganize/detail', ({ db, fields }) => organizeOf(db, fields.id))

post('/client/userOrganize/update', ({ db, user, fields: { id, organizeName, introduction } }) => {
  administered(db, user, id)
  Object.assign(organizeOf(db, id), { organizeName, introduction })
})

/** The applications that wait for whoever keeps the pavilions, by organisation. */
get('/client/userOrganize/queryUserJoinApplyList', ({ db, user }) => {
  const groups: Record<string, { userOrganizeJoinApplyList: WarehouseMember[] }> = {}
  for (const member of db.warehouseMembers) {
    const { status, warehouseCode } = member
    if (status !== 1 || !isKeeperOf(user, warehouseCode)) continue
    const { ownerId } = pavilionOf(db, warehouseCode)!
    groups[ownerId] ??= { userOrganizeJoinApplyList: [] }
    groups[ownerId].userOrganizeJoinApplyList.push(member)
  }
  return Object.values(groups)
})
