import {
  emailDomains,
  joinWays,
  type AccessSettings,
} from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { no, yes } from '../framework/codes'
import { records } from '../framework/records'
import { get, post, refuse } from '../framework/routes'
import { spreadsheet } from '../framework/spreadsheet'
import { administered, pavilionsOf } from './members'
import { publishRules } from './pavilionRules'

declare module '../framework/records' {
  interface Db {
    /** By organisation. */
    organizeSettings: Record<string, UserOrganizeSetting>
  }
}

/** An organisation's rules for those who join it and borrow from its members-only pavilions. */
interface UserOrganizeSetting extends AccessSettings {
  organizeId: string
  /** How many books a member may have on loan at once, and how often one is renewed. */
  maxBorrowBookNum: number
  maxRenewCount: number
  /** "1": members have a knowledge circle of their own. */
  orgKnowledgeCircleType: string
  /** The imported file of the phone numbers that may join. */
  verityFileName?: string
}

export const newSetting = (organizeId: string): UserOrganizeSetting => ({
  organizeId,
  joinType: String(yes),
  applyJoinVerityType: joinWays.review,
  verifyFormatContext: '',
  emailFormatContext: '',
  maxBorrowBookNum: 3,
  initBorrowTime: 30,
  maxBorrowTime: 60,
  maxRenewDay: 90,
  maxRenewCount: 2,
  orgKnowledgeCircleType: String(no),
})

records('organizeSettings', (db) =>
  Object.fromEntries(
    db.organizes.map(({ id }) => {
      const own = db.accessSettings[pavilionsOf(db, id)[0]!.warehouseCode]
      const emailFormatContext = emailDomains(own?.emailFormatContext).join(',').replaceAll('@', '')
      return [id, { ...newSetting(id), ...own, emailFormatContext }]
    }),
  ),
)

/** A pavilion's home also asks with the id of an owner who is a person and has no rules. */
get('/client/userOrganizeSetting/detail', ({ db, fields: { id } }) =>
  db.users.some(({ userId }) => userId === id)
    ? undefined
    : (db.organizeSettings[id] ?? refuse('组织不存在')),
)

post<UserOrganizeSetting>('/client/userOrganizeSetting/update', ({ db, user, body }) => {
  const pavilions = administered(db, user, body.organizeId)
  Object.assign(db.organizeSettings[body.organizeId] ?? refuse('组织不存在'), body)
  for (const { warehouseCode } of pavilions) publishRules(db, warehouseCode)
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
