import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { isInReview, membershipStatus } from '@/organisations/shared/membershipStatus'
import type { AuditSummary } from '@/organisations/shared/warehouseAccess/warehouseAccessClient'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { isKeeperOf } from '../management/keepers'
import { enrol, isAdminOf, managedBy, personOf } from './members'
import { waitingAt } from './userOrganizeApply'

const path = '/client/applet/warehouseAccess'

/** The members-only pavilions that the caller keeps, or whose organisation the caller manages. */
const reviewed = ({ db, user }: Call) =>
  db.pavilions.filter(
    (pavilion) =>
      isMembersOnly(pavilion) &&
      (isKeeperOf(user, pavilion.warehouseCode) || isAdminOf(db, user.userId, pavilion.ownerId)),
  )

function waiting(call: Call) {
  const codes = reviewed(call).map(({ warehouseCode }) => warehouseCode)
  return call.db.warehouseMembers.filter((row) => isInReview(row) && codes.includes(row.warehouseCode))
}

get(`${path}/auditSummary`, (call): AuditSummary => ({
  organizationCount: managedBy(call.db, call.user).flatMap(({ id }) => waitingAt(call.db, id)).length,
  warehouseCount: waiting(call).length,
  warehouses: reviewed(call).map(({ warehouseCode, warehouse }) => ({ warehouseCode, warehouse })),
}))

get(`${path}/pendingApplications`, (call) => {
  const rows = waiting(call).map(({ id, warehouseCode, userId, remark, createTime }) => ({
    id,
    warehouseCode,
    remark,
    createTime,
    ...personOf(call.db, userId),
  }))
  return paged(rows, call.fields)
})

post<{ applicationIds?: number[]; approve?: boolean }>(`${path}/review`, (call) => {
  const { applicationIds = [], approve } = call.body
  const { warehouseCode, ownerId } =
    reviewed(call).find((one) => one.warehouseCode === call.fields.warehouseCode) ??
    refuse('您没有该书阁的审核权限')
  const rows = applicationIds.map(
    (id) =>
      waiting(call).find((row) => row.id === id && row.warehouseCode === warehouseCode) ??
      refuse('申请不存在或已处理'),
  )
  for (const row of rows) {
    row.status = approve ? membershipStatus.member : membershipStatus.rejected
    if (approve) enrol(call.db, row.userId, ownerId, row.remark)
  }
})
