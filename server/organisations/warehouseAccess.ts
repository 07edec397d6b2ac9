import {
  emailDomains,
  type AccessSettings,
  type WarehouseAccess,
} from '@/organisations/shared/warehouseAccess/warehouseAccess'
import { checkCode } from '../foundation/shortMessage'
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
  /** 1 waits for review, 2 a member, 3 rejected */
  status: 1 | 2 | 3
  remark: string
  /** Of the application, where there was one. */
  id?: number
  createTime?: string
}

const limits = { initBorrowTime: 30, maxBorrowTime: 60, maxRenewDay: 45 }

records('accessSettings', () => ({
  '008': { joinType: '1', applyJoinVerityType: '2', ...limits },
  '011': {
    joinType: '1',
    applyJoinVerityType: '3',
    emailFormatContext: 'sdu.edu.cn，@mail.sdu.edu.cn',
    verifyFormatContext: '请填写姓名和院系',
    ...limits,
    initBorrowTime: 20,
  },
}))

records('warehouseMembers', () => [
  { userId: 'U1001', warehouseCode: '011', status: 2, remark: 'linjian@sdu.edu.cn（林间 文学院）' },
])

const membershipOf = (db: Db, userId: string, code: string) =>
  db.warehouseMembers.find((row) => row.userId === userId && row.warehouseCode === code)

/** Whether a user may borrow at a pavilion: everybody may, but for those of an organisation. */
export const mayBorrow = (db: Db, userId: string, warehouseCode: string) =>
  pavilionOf(db, warehouseCode)?.warehouseType !== 4 || membershipOf(db, userId, warehouseCode)?.status === 2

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
  if (pavilionOf(db, warehouseCode)?.warehouseType !== 4 || rules?.joinType !== '1')
    refuse('书阁暂未开放申请加入')
  const known = membershipOf(db, user.userId, warehouseCode)
  if (known?.status === 2) refuse('您已加入该书阁')
  if (known?.status === 1) refuse('申请已提交，等待审核')
  if (!remark) refuse('请填写备注')

  const verification = rules.applyJoinVerityType
  if (verification === '2') {
    if (!admitsPhone(db, warehouseCode, phone)) refuse('该手机号不在书阁名单内')
    // Only the account's own number is known without a code.
    if (phoneCode || !phone || phone !== user.mobile) checkCode(server, phone, phoneCode)
  } else if (verification === '3') {
    if (!emailDomains(rules.emailFormatContext).some((domain) => email.endsWith(domain)))
      refuse('该邮箱不在认证范围内')
    checkCode(server, email, emailCode)
  }
  if (known) db.warehouseMembers.splice(db.warehouseMembers.indexOf(known), 1)
  const status = verification === '1' ? 1 : 2
  const application = { id: Number(orderNumber()), createTime: timeText() }
  db.warehouseMembers.push({ userId: user.userId, warehouseCode, status, remark, ...application })
  // The circle is open to the members of the organisation, not to those of the pavilion.
  if (status === 2) enrol(db, user.userId, pavilionOf(db, warehouseCode)!.ownerId, remark)
})
