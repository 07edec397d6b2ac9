import { appealStates, isInForce, restrictions, violationStates } from '@/study/room/status/studyViolation'
import { isRestricted, riskStatus } from '@/study/shared/studyCodes'
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, post, refuse, type Call } from '../framework/routes'
import { daysFromNow, timeText } from '../framework/time'
import { studyOf } from './studies'

declare module '../framework/records' {
  interface Db {
    studyViolations: Violation[]
  }
}

interface Violation {
  id: string
  ownerUserId: string
  violationStatus: (typeof violationStates)[keyof typeof violationStates]
  restrictionScope: number
  reason: string
  handleTime: string
  createTime: string
  /** Newest first. */
  appeals: Appeal[]
}

interface Appeal {
  appealStatus: (typeof appealStates)[keyof typeof appealStates]
  createTime: string
  auditRemark?: string
}

const reviewSeconds = 5

records('studyViolations', (db, random) =>
  db.personalBookstores.filter(isRestricted).map(({ ownerUserId }) => ({
    id: newId('WG', random),
    ownerUserId,
    violationStatus: violationStates.inForce,
    restrictionScope: restrictions.publishing + restrictions.goods + restrictions.study,
    reason: '多位买家反馈商品与实拍图片不符。请核对在售商品的图片和品相说明，修改后提交申诉。',
    handleTime: daysFromNow(-2),
    createTime: daysFromNow(-3),
    appeals: [],
  })),
)

const ownViolations = ({ db, user }: Call) =>
  db.studyViolations.filter(({ ownerUserId }) => ownerUserId === user.userId)

const ownViolation = (call: Call) =>
  ownViolations(call).find(({ id }) => id === call.fields.violationId) ?? refuse('处理记录不存在')

/** The reviewer lifts the restriction for an appeal with evidence, and rejects one without. */
function review(db: Db, violation: Violation, appeal: Appeal, approved: boolean) {
  const { id, ownerUserId } = violation
  appeal.appealStatus = approved ? appealStates.approved : appealStates.rejected
  appeal.auditRemark = approved ? '经核实已完成整改，限制已解除' : '未提供凭证，请补充整改后的照片'
  if (approved) {
    violation.violationStatus = violationStates.lifted
    studyOf(db, ownerUserId)!.riskStatus = riskStatus.normal
  }
  const about = { category: 'platform', targetType: 'appeal', businessId: id, violationId: id }
  const texts = { title: approved ? '申诉已通过' : '申诉已驳回', content: appeal.auditRemark }
  db.studyNotices.unshift({
    userId: ownerUserId,
    read: false,
    notice: { id: newId('TZ'), time: timeText(), ...about, ...texts },
  })
}

get('/client/personalBookstore/risk/violations', (call) =>
  ownViolations(call).map(({ appeals: _appeals, ownerUserId: _owner, ...violation }) => violation),
)

get('/client/personalBookstore/risk/appeals', (call) => ownViolation(call).appeals)

post('/client/personalBookstore/risk/appeal', (call) => {
  const { db, fields, server } = call
  const violation = ownViolation(call)
  if (!isInForce(violation)) refuse('限制已解除，无需申诉')
  if (violation.appeals[0]?.appealStatus === appealStates.submitted) refuse('申诉正在审核中，请勿重复提交')
  if (!fields.content.trim() || fields.content.length > 200) refuse('申诉说明需为1至200个字')
  const appeal: Appeal = { appealStatus: appealStates.submitted, createTime: timeText() }
  const hasEvidence = !['', '[]'].includes(fields.evidenceImageIds)
  violation.appeals.unshift(appeal)
  server.timers.after(reviewSeconds, () => review(db, violation, appeal, hasEvidence))
  return appeal
})
