import type { DateText } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'

/** One action of the platform against a study. */
export type StudyViolation = Sparse<{
  id: Code
  /** 2 lifted; any other is in force */
  violationStatus: Code
  /** One bit for each of `restrictedFunctions`. */
  restrictionScope: Code
  reason: string
  handleTime: DateText
  createTime: DateText
}>

export type StudyAppeal = Sparse<{
  /** 3 approved, 4 rejected, any other but 0 under review */
  appealStatus: Code
  createTime: DateText
  auditRemark: string
}>

const restrictedFunctions = ['发布商品', '展示在售商品', '对外展示书房', '资金结算']

export const isInForce = ({ id, violationStatus }: StudyViolation) => !!id && Number(violationStatus) !== 2

/** The one asked for, or without an id the first in force; failing that the first. */
export const shownViolation = (violations: StudyViolation[], violationId?: string) =>
  violations.find(violationId ? ({ id }) => String(id) === violationId : isInForce) ?? violations[0] ?? {}

export function restrictionText(violation: StudyViolation) {
  if (!isInForce(violation)) return '当前书房可正常使用'
  const names = restrictedFunctions.filter((_, bit) => Number(violation.restrictionScope) & (1 << bit))
  return names.length ? `当前已限制：${names.join('、')}` : '当前书房部分功能已受限'
}

export function appealStatusOf({ appealStatus }: StudyAppeal) {
  const status = Number(appealStatus)
  if (!status) return ''
  return status === 4 ? 'rejected' : status === 3 ? 'approved' : 'submitted'
}
