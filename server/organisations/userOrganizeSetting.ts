import type { AccessSettings } from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { records } from '../framework/records'
import { get, post, refuse } from '../framework/routes'
import { spreadsheet } from '../framework/spreadsheet'
import { administered } from './userOrganize'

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
  /** The imported file of the phone numbers that may join. */
  verityFileName?: string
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

post<UserOrganizeSetting>('/client/userOrganizeSetting/update', ({ db, user, body }) => {
  const pavilions = administered(db, user, body.organizeId)
  const setting = Object.assign(db.organizeSettings[body.organizeId] ?? refuse('组织不存在'), body)
  for (const { warehouseCode } of pavilions) {
    const access = db.accessSettings[warehouseCode] ?? {}
    const rules = [
      ...Object.keys(access),
      'emailFormatContext',
      'verifyFormatContext',
    ] as (keyof AccessSettings)[]
    Object.assign(access, Object.fromEntries(rules.map((name) => [name, setting[name]])))
  }
})

get('/other/template.xlsx', () => spreadsheet([['手机号'], ['13800000000']]))

post('/client/userOrganizeSetting/importOrganizeMobileVerifyRange', ({ db, user, fields, files: [file] }) => {
  administered(db, user, fields.organizeId)
  // The first bytes of the two Excel formats.
  if (!/^(504b|d0cf)/.test(file?.bytes.toString('hex', 0, 2) ?? '')) refuse('文件无法读取，请使用导入模版')
})

post(
  '/client/userOrganizeSetting/deleteOrganizeMobileVerifyRange',
  ({ db, user, fields: { organizeId } }) => {
    administered(db, user, organizeId)
    delete db.organizeSettings[organizeId]?.verityFileName
  },
)
