import type { Fields } from '@/foundation/request'
import { openPage } from '@/runtime/pages'
import { directRequest } from '../../directRequest'
import type { WarehouseAccess } from './warehouseAccess'

/** Resolves with the reply's `data`; rejects with an error whose message can be shown. */
const warehouseRequest = <T>(op: string, data: Fields = {}, method?: 'GET' | 'POST') =>
  directRequest<T>(`/client/warehouseAccess/${op}`, data, { method })

/** The applications to join that wait for the keeper's review. */
export interface AuditSummary {
  organizationCount?: number | string | null
  warehouseCount?: number | string | null
  /** The pavilions whose applications the keeper may decide. */
  warehouses?: { warehouseCode: string; warehouse: string }[] | null
}

export const auditSummary = () =>
  directRequest<AuditSummary>('/client/applet/warehouseAccess/auditSummary', {}, { operator: true })

/** The reader's access to a pavilion. */
export const accessState = async (warehouseCode: string): Promise<WarehouseAccess> =>
  (await warehouseRequest<WarehouseAccess>('state', { warehouseCode })) ?? {}

export const canBorrowWarehouse = async (warehouseCode: string) =>
  !!(await accessState(warehouseCode)).canBorrow

/** Opens the pavilion's home, where the reader is led through joining it. */
export const openWarehouseJoin = (warehouseCode: string, ownerId?: string | null) =>
  openPage('/pageshome/pages/other/organizationHome', { warehouseCode, id: ownerId ?? '', applyJoin: 1 })
