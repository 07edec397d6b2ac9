import { timeSub } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import type { GroupActivity } from '@/shell/cards/groupActivity'

export type GroupDetail = Sparse<
  GroupActivity & {
    /** See `groupStatus`. */
    status: number | string
    /** As the server has settled them. */
    realGroupPrice: Amount
    realGroupCount: number
  }
>

/** The price that is reached when so many have joined. */
export interface GroupActivityPrice {
  maxEqualCount: number
  groupPrice?: Amount
  /** Of the highest tier: how many participants are listed. */
  minCount?: number | null
}

export type GroupPhase = 'upcoming' | 'running' | 'succeeded' | 'failed' | 'cancelled'

/** Groups in 3 and 4 are open too, and one in 2 has failed. */
export const groupStatus = { open: 1, cancelled: 5, succeeded: 6, failed: 7 } as const

const outcomes: Record<number, GroupPhase> = {
  2: 'failed',
  [groupStatus.cancelled]: 'cancelled',
  [groupStatus.succeeded]: 'succeeded',
  [groupStatus.failed]: 'failed',
}

const isOpen = ({ status }: GroupDetail) => [groupStatus.open, 3, 4].includes(Number(status))

/** An open group stays "running" past its end, until the server has settled it. */
export function groupPhase(group: GroupDetail): GroupPhase | undefined {
  if (!isOpen(group)) return outcomes[Number(group.status)]
  return timeSub(group.groupStartTime, '', 'second') > 0 ? 'upcoming' : 'running'
}

/** Three tiers or none: fillers, which count as reached, go in front. */
export function threeTiers(tiers: GroupActivityPrice[]): GroupActivityPrice[] {
  if (!tiers.length) return []
  const fillers = Array.from({ length: Math.max(0, 3 - tiers.length) }, () => ({ maxEqualCount: 0 }))
  return [
    ...fillers,
    ...tiers.slice(0, 3).map((tier) => ({ ...tier, maxEqualCount: Number(tier.maxEqualCount) || 0 })),
  ]
}

/** The bar in rpx: its whole length, and where the way to each tier starts and how long it is. */
export const barLength = 627
const sections = [
  [0, 290],
  [340, 127],
  [467, 127],
] as const

/** `next`: the first tier that is not reached, or 3. `width`: the filled part of the bar. */
export function jindu(tiers: GroupActivityPrice[], count: number) {
  const next = tiers.findIndex(({ maxEqualCount }) => maxEqualCount > count)
  if (next < 0) return { next: 3, width: tiers[2]?.maxEqualCount ? barLength : 0 }
  const [start, length] = sections[next]!
  const before = tiers[next - 1]?.maxEqualCount ?? 0
  return { next, width: start + (length * (count - before)) / (tiers[next]!.maxEqualCount - before) }
}

/** Masks the middle of a participant's name. */
export function nameTM(name?: string | null) {
  const signs = [...(name ?? '')]
  if (signs.length < 3) return signs.join('')
  const head = signs.length > 3 ? 2 : 1
  const tail = signs.length > 4 ? 2 : 1
  return signs.fill('*', head, -tail).join('')
}
