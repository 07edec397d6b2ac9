import type { DateText } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'

/** One action of the platform against a study. */
export type StudyViolation = Sparse<{
  id: Code
  /** See `violationStates`; any that isn't lifted is in force. */
  violationStatus: Code
  /** The sum of its `restrictions`. */
  restrictionScope: Code
  reason: string
  handleTime: DateText
  createTime: DateText
}>

export type StudyAppeal = Sparse<{
  /** See `appealStates`; any other but 0 is under review. */
  appealStatus: Code
  createTime: DateText
  auditRemark: string
}>

export const violationStates = { inForce: 1, lifted: 2 } as const
export const appealStates = { submitted: 1, approved: 3, rejected: 4 } as const

/** One bit for each function of the study. */
export const restrictions = { publishing: 1, goods: 2, study: 4, settlement: 8 } as const

const restrictionNames: [restriction: number, name: string][] = [
  [restrictions.publishing, '发布商品'],
  [restrictions.goods, '展示在售商品'],
  [restrictions.study, '对外展示书房'],
  [restrictions.settlement, '资金结算'],
]

export const isInForce = ({ id, violationStatus }: StudyViolation) =>
  !!id && Number(violationStatus) !== violationStates.lifted

/** The one asked for, or without an id the first in force; failing that the first. */
export const shownViolation = (violations: StudyViolation[], violationId?: string) =>
  violations.find(violationId ? ({ id }) => String(id) === violationId : isInForce) ?? violations[0] ?? {}

export function restrictionText(violation: StudyViolation) {
  if (!isInForce(violation)) return '当前书房可正常使用'
  const names = restrictionNames
    .filter(([restriction]) => Number(violation.restrictionScope) & restriction)
    .map(([, name]) => name)
  return names.length ? `当前已限制：${names.join('、')}` : '当前书房部分功能已受限'
}

export function appealStatusOf({ appealStatus }: StudyAppeal) {
  const status = Number(appealStatus)
  if (!status) return ''
  if (status === appealStates.rejected) return 'rejected'
  return status === appealStates.approved ? 'approved' : 'submitted'
}
