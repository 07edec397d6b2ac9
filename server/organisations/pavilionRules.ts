import type { Mobile, PavilionRules } from '@/organisations/admin/pavilion/borrowSettings'
import { records, type Db } from '../framework/records'
import { get, post, refuse } from '../framework/routes'
import { keeperOf } from '../management/keepers'
import { pavilionOf } from '../records/pavilions'

declare module '../framework/records' {
  interface Db {
    /** By pavilion code: the items that override the organisation's, and the pavilion's own phone list. */
    pavilionRules: Partial<Record<string, { raw: PavilionRules; mobiles?: Mobile[] | null }>>
  }
}

records('pavilionRules', () => ({}))

const path = '/client/applet/warehouseAccess'

const names: (keyof PavilionRules)[] = [
  'maxBorrowBookNum',
  'initBorrowTime',
  'maxBorrowTime',
  'maxRenewCount',
  'maxRenewDay',
  'joinType',
  'applyJoinVerityType',
  'verifyFormatContext',
  'emailFormatContext',
  'mobileVerifyRangeType',
]

const given = (rules: PavilionRules = {}): PavilionRules =>
  Object.fromEntries(names.map((name) => [name, rules[name] ?? null]).filter(([, value]) => value !== null))

const rulesInForce = (db: Db, warehouseCode: string) => ({
  ...given(db.organizeSettings[pavilionOf(db, warehouseCode)!.ownerId]),
  ...db.pavilionRules[warehouseCode]?.raw,
})

/** Brings what readers are told up to date, after the pavilion's or its organisation's rules have changed. */
export function publishRules(db: Db, warehouseCode: string) {
  const rules = rulesInForce(db, warehouseCode)
  db.accessSettings[warehouseCode] = {
    ...rules,
    joinType: String(rules.joinType ?? ''),
    applyJoinVerityType: String(rules.applyJoinVerityType ?? ''),
  }
}

/** Any number may join unless the pavilion keeps a list. */
export const admitsPhone = (db: Db, warehouseCode: string, phone: string) =>
  db.pavilionRules[warehouseCode]?.mobiles?.some(({ mobile }) => mobile === phone) ?? true

get(`${path}/settings`, ({ db, user, fields: { warehouseCode } }) => {
  keeperOf(db, user, warehouseCode)
  return { raw: db.pavilionRules[warehouseCode]?.raw ?? {}, effective: rulesInForce(db, warehouseCode) }
})

get(`${path}/mobiles`, ({ db, user, fields: { warehouseCode } }) => {
  keeperOf(db, user, warehouseCode)
  return db.pavilionRules[warehouseCode]?.mobiles ?? []
})

post<{ settings?: PavilionRules; mobiles?: Mobile[] | null }>(
  `${path}/settings`,
  ({ db, user, fields, body }) => {
    const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
    db.pavilionRules[warehouseCode] = {
      raw: given(body.settings ?? refuse('参数不完整')),
      mobiles: body.mobiles,
    }
    publishRules(db, warehouseCode)
  },
)
