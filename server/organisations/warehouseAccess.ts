import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { hasJoined, isInReview, membershipStatus } from '@/organisations/shared/membershipStatus'
import {
  emailDomains,
  joinWays,
  knownWay,
  type AccessSettings,
  type WarehouseAccess,
} from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { checkCode } from '../foundation/shortMessage'
import { isYes, yes } from '../framework/codes'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, post, refuse } from '../framework/routes'
import { timeText } from '../framework/time'
import { pavilionOf } from '../records/pavilions'
import { enrol } from './members'
import { admitsPhone } from './pavilionRules'

declare module '../framework/records' {
  interface Db {
    warehouseMembers: WarehouseMember[]
    /** By pavilion code. */
    accessSettings: Record<string, AccessSettings>
  }
}

interface WarehouseMember {
  userId: string
  warehouseCode: string
  /** See `membershipStatus`. */
  status: 1 | 2 | 3
  remark: string
  /** Of the application, where there was one. */
  id?: number
  createTime?: string
}

const limits = { initBorrowTime: 30, maxBorrowTime: 60, maxRenewDay: 45 }

records('accessSettings', () => ({
  '008': { joinType: String(yes), applyJoinVerityType: String(joinWays.phone), ...limits },
  '011': {
    joinType: String(yes),
    applyJoinVerityType: String(joinWays.email),
    emailFormatContext: 'sdu.edu.cn，@mail.sdu.edu.cn',
    verifyFormatContext: '请填写姓名和院系',
    ...limits,
    initBorrowTime: 20,
  },
}))

records('warehouseMembers', () => [
  {
    userId: 'U1001',
    warehouseCode: '011',
    status: membershipStatus.member,
    remark: 'linjian@sdu.edu.cn（林间 文学院）',
  },
])

const membershipOf = (db: Db, userId: string, code: string) =>
  db.warehouseMembers.find((row) => row.userId === userId && row.warehouseCode === code)

/** Whether a user may borrow at a pavilion: everybody may, but for those of an organisation. */
export const mayBorrow = (db: Db, userId: string, warehouseCode: string) =>
  !isMembersOnly(pavilionOf(db, warehouseCode)) || hasJoined(membershipOf(db, userId, warehouseCode))

get('/client/warehouseAccess/state', ({ db, user, fields: { warehouseCode } }): WarehouseAccess => {
  const membership = membershipOf(db, user.userId, warehouseCode)
  return {
    canBorrow: mayBorrow(db, user.userId, warehouseCode),
    application: membership && { status: String(membership.status) },
    settings: db.accessSettings[warehouseCode],
  }
})

post('/client/warehouseAccess/apply', ({ db, server, user, fields }) => {
  const { warehouseCode, remark, phone, phoneCode, email, emailCode } = fields
  const rules = db.accessSettings[warehouseCode]
  if (!isMembersOnly(pavilionOf(db, warehouseCode)) || !rules || !isYes(rules.joinType))
    refuse('书阁暂未开放申请加入')
  const known = membershipOf(db, user.userId, warehouseCode)
  if (hasJoined(known)) refuse('您已加入该书阁')
  if (isInReview(known)) refuse('申请已提交，等待审核')
  if (!remark) refuse('请填写备注')

  const way = knownWay(rules)
  if (way === 'phone') {
    if (!admitsPhone(db, warehouseCode, phone)) refuse('该手机号不在书阁名单内')
    // Only the account's own number is known without a code.
    if (phoneCode || !phone || phone !== user.mobile) checkCode(server, phone, phoneCode)
  } else if (way === 'email') {
    if (!emailDomains(rules.emailFormatContext).some((domain) => email.endsWith(domain)))
      refuse('该邮箱不在认证范围内')
    checkCode(server, email, emailCode)
  }
  if (known) db.warehouseMembers.splice(db.warehouseMembers.indexOf(known), 1)
  const status = way === 'review' ? membershipStatus.inReview : membershipStatus.member
  const application = { id: Number(orderNumber()), createTime: timeText() }
  db.warehouseMembers.push({ userId: user.userId, warehouseCode, status, remark, ...application })
  // The circle is open to the members of the organisation, not to those of the pavilion.
  if (way !== 'review') enrol(db, user.userId, pavilionOf(db, warehouseCode)!.ownerId, remark)
})
