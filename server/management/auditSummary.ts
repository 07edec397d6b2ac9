import type { AuditSummary } from '@/organisations/shared/warehouseAccess/warehouseAccessClient'
import { get } from '../framework/routes'
import { isKeeperOf, needKeeper } from './keepers'

get('/client/applet/warehouseAccess/auditSummary', ({ db, user }): AuditSummary => {
  needKeeper(user)
  const warehouses = db.pavilions
    .filter(({ warehouseType, warehouseCode }) => warehouseType === 4 && isKeeperOf(user, warehouseCode))
    .map(({ warehouseCode, warehouse }) => ({ warehouseCode, warehouse }))
  const waiting = db.warehouseMembers.filter(
    ({ status, warehouseCode }) => status === 1 && isKeeperOf(user, warehouseCode),
  )
  return { organizationCount: 0, warehouseCount: waiting.length, warehouses }
})
