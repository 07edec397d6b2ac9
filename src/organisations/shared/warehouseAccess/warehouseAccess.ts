import { isInReview } from '../membershipStatus'
import type { Relation } from '../userOrganize'

type Code = string | number | null

/** The rules by which readers join a members-only pavilion and borrow there. */
export interface AccessSettings {
  /** 1: applications are accepted. */
  joinType?: Code
  /** See `joinWays`. */
  applyJoinVerityType?: Code
  /** The accepted e-mail domains. */
  emailFormatContext?: string | null
  /** What applicants have to write into the remark; empty when there is none. */
  verifyFormatContext?: string | null
  /** Days of a loan at first and at most, and of a renewal. */
  initBorrowTime?: Code
  maxBorrowTime?: Code
  maxRenewDay?: Code
}

/** A reader's access to a members-only pavilion. */
export interface WarehouseAccess {
  canBorrow?: boolean | null
  /** See `membershipStatus`. */
  application?: { status?: Code } | null
  settings?: AccessSettings | null
}

export const isWaiting = ({ application }: WarehouseAccess) => isInReview(application)

/** What the reader is to the pavilion. */
export function relationTo(access: WarehouseAccess): Relation {
  if (access.canBorrow) return 'member'
  return isWaiting(access) ? 'waiting' : 'outside'
}

/** Days of a loan from a members-only pavilion: the smallest of its limits. */
export function memberLoanDays({ initBorrowTime, maxBorrowTime, maxRenewDay }: AccessSettings) {
  const limits = [Number(initBorrowTime) || 30, Number(maxBorrowTime), Number(maxRenewDay)]
  return Math.min(...limits.filter((days) => days > 0))
}

/** How a join is verified: by the organisation, a phone number or an e-mail address. */
export const joinWays = { review: 1, phone: 2, email: 3 } as const
export type JoinWay = keyof typeof joinWays

export const knownWay = (settings?: AccessSettings | null) =>
  (Object.keys(joinWays) as JoinWay[]).find((way) => joinWays[way] === Number(settings?.applyJoinVerityType))

/** How a reader who may not borrow yet can join, or why that isn't possible now. */
export function joinWay(access: WarehouseAccess): { way: JoinWay } | { refusal: string } {
  const { joinType, applyJoinVerityType } = access.settings ?? {}
  if (isWaiting(access)) return { refusal: '申请已提交，等待审核' }
  if (String(joinType) !== '1') return { refusal: '书阁暂未开放申请加入' }
  if (!applyJoinVerityType) return { refusal: '书阁及所属组织均未配置加入审核方式' }
  return { way: knownWay(access.settings) ?? 'email' }
}

/** "a.cn，@b.cn" as "@a.cn" and "@b.cn". */
export const emailDomains = (context?: string | null) =>
  (context ?? '')
    .split(/[,，;；\s]+/)
    .filter(Boolean)
    .map((domain) => `@${domain.replace(/^@/, '')}`)
