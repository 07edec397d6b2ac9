import {
  isAdmin,
  isPlainMember,
  isSuperAdmin,
  levels,
  splitCodes,
  type Person,
} from '@/organisations/people/person'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { spreadsheet } from '../framework/spreadsheet'
import { isKeeperOf } from '../management/keepers'
import {
  administered,
  admit,
  assignPavilions,
  demote,
  dismiss,
  memberOf,
  needSuperAdmin,
  pavilionsOf,
  personOf,
} from './members'

interface Entry {
  userId: string
  organizeId: string
  addWarehouseCode?: string
  deleteWarehouseCode?: string
}

const entriesOf = ({ body }: Call) =>
  Array.isArray(body) && body.length ? (body as Entry[]) : refuse('请选择成员')

/** Anybody but the super administrator, whose place changes only by a hand-over. */
function otherMember({ db }: Call, { userId, organizeId }: Entry) {
  const row = memberOf(db, String(userId), organizeId) ?? refuse('该用户不是组织成员')
  return isSuperAdmin(row) ? refuse('不能对超级管理员进行此操作') : row
}

/** By `queryType`: the administrators, or those who may become one. */
const ofType: Partial<Record<string, (row: Person) => boolean>> = { 1: isAdmin, 2: isPlainMember }

for (const path of ['/client/userOrganizeMember', '/client/applet/userOrganizeMember']) {
  get(`${path}/query`, ({ db, user, fields }) => {
    const { organizeId, userId, queryType, shareBookNo } = fields
    // A keeper may look up the one reader who stands at the desk.
    const atDesk = userId && pavilionsOf(db, organizeId).some((one) => isKeeperOf(user, one.warehouseCode))
    if (!atDesk) administered(db, user, organizeId)
    const rows = db.organizeMembers
      .filter((row) => row.organizeId === organizeId && (!userId || row.userId === userId))
      .filter((row) => ofType[queryType]?.(row) ?? true)
      .map((row) => ({ ...row, ...personOf(db, row.userId) }))
      .filter((row) => row.shareBookNo.includes(shareBookNo))
      .sort((one, other) => one.userLevel - other.userLevel)
    return paged(rows, fields)
  })

  get(`${path}/queryUserOrganizeWarehouseNum`, ({ db, user, fields: { organizeId, userIds } }) => {
    const codes = administered(db, user, organizeId).map(({ warehouseCode }) => warehouseCode)
    return splitCodes(userIds).flatMap((userId) => {
      const row = memberOf(db, userId, organizeId)
      const holder = db.users.find((one) => one.userId === userId)
      if (!row || !holder) return []
      const warehouseCodes = codes.filter((code) => isKeeperOf(holder, code)).join(',')
      return { ...row, ...personOf(db, userId), warehouseCodes }
    })
  })

  post(`${path}/addAdmin`, (call) => {
    const { db, user } = call
    const changes = entriesOf(call).map((entry) => {
      needSuperAdmin(db, user, entry.organizeId)
      const [add, take] = [splitCodes(entry.addWarehouseCode), splitCodes(entry.deleteWarehouseCode)]
      const own = pavilionsOf(db, entry.organizeId).map(({ warehouseCode }) => warehouseCode)
      if ([...add, ...take].some((code) => !own.includes(code))) refuse('书阁不属于该组织')
      return { row: otherMember(call, entry), add, take }
    })
    for (const { row, add, take } of changes) {
      row.userLevel = levels.admin
      assignPavilions(db, row.userId, add, take)
    }
  })

  post(`${path}/removeAdmin`, (call) => {
    const rows = entriesOf(call).map((entry) => {
      needSuperAdmin(call.db, call.user, entry.organizeId)
      return otherMember(call, entry)
    })
    for (const row of rows) demote(call.db, row)
  })

  post(`${path}/transferSuperAdmin`, ({ db, user, fields: { organizeId, userId } }) => {
    const own = needSuperAdmin(db, user, organizeId)
    const next = memberOf(db, userId, organizeId)
    if (next?.userLevel !== levels.admin) refuse('只能移交给管理员')
    own.userLevel = levels.admin
    next.userLevel = levels.superAdmin
  })
}

get('/client/userOrganizeMember/queryUserOrganizeLevel', ({ db, visitor, fields }) =>
  memberOf(db, visitor?.userId, fields.organizeId),
)

post('/client/userOrganizeMember/addByAdmin', (call) => {
  const { db, user } = call
  const entries = entriesOf(call)
  for (const { userId, organizeId } of entries) {
    administered(db, user, organizeId)
    if (!db.users.some((one) => one.userId === userId)) refuse('用户不存在')
    if (memberOf(db, userId, organizeId)) refuse('该用户已是组织成员')
  }
  for (const { userId, organizeId } of entries) admit(db, userId, organizeId)
})

post('/client/userOrganizeMember/removeByAdmin', (call) => {
  const { db, user } = call
  const rows = entriesOf(call).map((entry) => {
    administered(db, user, entry.organizeId)
    const row = otherMember(call, entry)
    // Removing an administrator takes the role away, which only the super administrator may do.
    if (isAdmin(row)) needSuperAdmin(db, user, entry.organizeId)
    return row
  })
  for (const row of rows) dismiss(db, row)
})

/** The members who borrowed in the period, by the number of their books. */
function ranking({ db, user, fields: { organizeId, start, end } }: Call) {
  administered(db, user, organizeId)
  const loans = db.orderLoans.filter(({ startTime }) => startTime >= start && startTime <= end)
  const borrowers = new Map(loans.map(({ id, userId }) => [id, userId]))
  return db.organizeMembers
    .filter((row) => row.organizeId === organizeId)
    .map(({ userId, remark }) => ({
      ...personOf(db, userId),
      remark,
      borrowNum: db.loanOrderItems.filter(({ loanOrderId }) => borrowers.get(loanOrderId) === userId).length,
    }))
    .filter(({ borrowNum }) => borrowNum)
    .sort((one, other) => other.borrowNum - one.borrowNum)
}

get('/client/userOrganizeMember/queryBorrowNum', (call) => paged(ranking(call), call.fields))

get('/client/userOrganizeMember/borrowNumDownLoad', (call) =>
  spreadsheet([
    ['排名', '昵称', 'Lunvar', '备注', '借阅本数'],
    ...ranking(call).map((row, index) => [
      index + 1,
      row.userName,
      row.shareBookNo,
      row.remark,
      row.borrowNum,
    ]),
  ]),
)
