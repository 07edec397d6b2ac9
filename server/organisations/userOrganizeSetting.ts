import type { AccessSettings } from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { records } from '../framework/records'
import { get, refuse } from '../framework/routes'

declare module '../framework/records' {
  interface Db {
    /** By organisation. */
    organizeSettings: Record<string, UserOrganizeSetting>
  }
}

/** An organisation's rules for those who join it and borrow from its members-only pavilions. */
export interface UserOrganizeSetting extends AccessSettings {
  organizeId: string
  /** How many books a member may have on loan at once, and how often one is renewed. */
  maxBorrowBookNum: number
  maxRenewCount: number
  /** "1": members have a knowledge circle of their own. */
  orgKnowledgeCircleType: string
}

records('organizeSettings', (db) =>
  Object.fromEntries(
    db.pavilions
      .filter(({ warehouseType }) => warehouseType === 4)
      .map(({ ownerId: organizeId, warehouseCode }) => {
        const own = { organizeId, maxBorrowBookNum: 3, maxRenewCount: 2, orgKnowledgeCircleType: '2' }
        return [organizeId, { ...db.accessSettings[warehouseCode], ...own }]
      }),
  ),
)

get(
  '/client/userOrganizeSetting/detail',
  ({ db, fields: { id } }) => db.organizeSettings[id] ?? refuse('组织不存在'),
)
