// Who belongs to an organisation, who waits at its door, and what each of them may do.
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { isAdmin, isSuperAdmin, levels } from '@/organisations/people/person'
import { membershipStatus } from '@/organisations/shared/membershipStatus'
import { records, type Db } from '../framework/records'
import { refuse, remove } from '../framework/routes'
import { daysFromNow } from '../framework/time'
import { faceOf, type User } from '../records/users'

declare module '../framework/records' {
  interface Db {
    organizeMembers: OrganizeMember[]
    organizeApplies: OrganizeApply[]
  }
}

interface OrganizeMember {
  organizeId: string
  userId: string
  /** See `levels`. */
  userLevel: 1 | 2 | 3
  remark: string
}

interface OrganizeApply {
  id: string
  organizeId: string
  userId: string
  remark: string
  createTime: string
  /** See `membershipStatus`. A passed application goes, and its writer becomes a member. */
  status: 1 | 3
}

const member = (
  organizeId: string,
  userId: string,
  userLevel: OrganizeMember['userLevel'],
  remark = '',
): OrganizeMember => ({ organizeId, userId, userLevel, remark })

records('organizeMembers', (db) => [
  // The first reader runs the reading club, the head keeper everything else.
  member('O011', 'U1001', levels.superAdmin, 'linjian@sdu.edu.cn（林间 文学院）'),
  member('O011', 'K2001', levels.admin),
  ...[
    member('O011', 'U1007', levels.member, 'zhou@sdu.edu.cn（老周 离退休处）'),
    member('O011', 'U1008', levels.member, 'zhixia@mail.sdu.edu.cn（知夏 新闻学院）'),
    member('O011', 'U1010', levels.member, 'jiangshang@sdu.edu.cn（江上 外国语学院）'),
  ].map((row) => {
    openPavilions(db, row)
    return row
  }),
  ...db.organizes.filter(({ id }) => id !== 'O011').map(({ id }) => member(id, 'K2001', levels.superAdmin)),
  member('O004', 'K2002', levels.admin, '小鹿-童书组'),
  member('O009', 'K2002', levels.admin, '小鹿-童书组'),
  member('O004', 'U1004', levels.member, '青禾-志愿者'),
  member('O004', 'U1005', levels.member, '小满妈妈-故事会'),
  member('O004', 'U1011', levels.member, '苏苏-摄影'),
])

records('organizeApplies', () =>
  [
    ['O004', 'U1009', '石榴-志愿者，周末可以来帮忙整理绘本'],
    ['O004', 'U1012', '阿远-家长'],
    ['O001', 'U1006', '晚舟-泉城路社区'],
  ].map(([organizeId = '', userId = '', remark = ''], index) => ({
    id: String(7001 + index),
    organizeId,
    userId,
    remark,
    createTime: daysFromNow(-0.3 * (index + 1)),
    status: membershipStatus.inReview,
  })),
)

export const memberOf = (db: Db, userId: string | undefined, organizeId: string) =>
  db.organizeMembers.find((row) => row.userId === userId && row.organizeId === organizeId)

export const applyOf = (db: Db, userId: string | undefined, organizeId: string) =>
  db.organizeApplies.find((row) => row.userId === userId && row.organizeId === organizeId)

export const pavilionsOf = (db: Db, organizeId: string) =>
  db.pavilions.filter(({ ownerId }) => ownerId === organizeId)

export const isAdminOf = (db: Db, userId: string | undefined, organizeId: string) =>
  isAdmin(memberOf(db, userId, organizeId))

/** The organisations in which the user is an administrator or the super administrator. */
export const managedBy = (db: Db, { userId }: User) =>
  db.organizes.filter(({ id }) => isAdminOf(db, userId, id))

/** The organisation's pavilions; refuses everybody but its administrators. */
export function administered(db: Db, user: User, organizeId: string) {
  if (!isAdminOf(db, user.userId, organizeId)) refuse('您不是该组织的管理员')
  return pavilionsOf(db, organizeId)
}

export function needSuperAdmin(db: Db, user: User, organizeId: string) {
  const own = memberOf(db, user.userId, organizeId)
  return own && isSuperAdmin(own) ? own : refuse('仅超级管理员可用')
}

/** A user as lists of members and applicants show them. */
export const personOf = (db: Db, userId: string) => ({
  ...faceOf(db, userId),
  shareBookNo: db.users.find((user) => user.userId === userId)?.shareBookNo ?? '',
})

/** Makes a member of somebody who isn't one yet, as on joining one of the organisation's pavilions. */
export function enrol(db: Db, userId: string, organizeId: string, remark = '') {
  remove(db.organizeApplies, applyOf(db, userId, organizeId))
  if (!memberOf(db, userId, organizeId))
    db.organizeMembers.push(member(organizeId, userId, levels.member, remark))
}

function leavePavilions(db: Db, userId: string, organizeId: string) {
  const codes = pavilionsOf(db, organizeId).map(({ warehouseCode }) => warehouseCode)
  db.warehouseMembers = db.warehouseMembers.filter(
    (row) => row.userId !== userId || !codes.includes(row.warehouseCode),
  )
}

function openPavilions(db: Db, { userId, organizeId, remark }: Omit<OrganizeMember, 'userLevel'>) {
  for (const { warehouseCode } of pavilionsOf(db, organizeId).filter(isMembersOnly))
    db.warehouseMembers.push({ userId, warehouseCode, status: membershipStatus.member, remark })
}

/** Who joins the organisation itself may borrow in all its members-only pavilions. */
export function admit(db: Db, userId: string, organizeId: string, remark = '') {
  enrol(db, userId, organizeId, remark)
  leavePavilions(db, userId, organizeId)
  openPavilions(db, { userId, organizeId, remark })
}

/** An administrator manages a pavilion as its keeper. */
export function assignPavilions(db: Db, userId: string, add: string[], take: string[]) {
  const user = db.users.find((one) => one.userId === userId)!
  user.keeps = [...new Set([...user.keeps, ...add])].filter((code) => !take.includes(code))
}

export function demote(db: Db, row: OrganizeMember) {
  row.userLevel = levels.member
  const codes = pavilionsOf(db, row.organizeId).map(({ warehouseCode }) => warehouseCode)
  assignPavilions(db, row.userId, [], codes)
}

export function dismiss(db: Db, row: OrganizeMember) {
  demote(db, row)
  leavePavilions(db, row.userId, row.organizeId)
  remove(db.organizeMembers, row)
}
