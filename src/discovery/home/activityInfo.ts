import { shuffled } from '@/foundation/format/lists'
import type { Amount } from '@/foundation/money'

/** What another reader has just done. */
export interface ActivityInfo {
  userId?: string
  userName?: string
  userImage?: string
  /** See `deeds`. */
  type: number | string
  categoryName?: string
  /** What a share has brought in. */
  amount?: Amount
}

/** `earned`: shared, and it has brought something in. */
export const deeds = { shared: 1, borrowed: 2, returned: 3, earned: 4 } as const

const actions: Record<number, string> = {
  [deeds.shared]: '共享了',
  [deeds.borrowed]: '借阅了',
  [deeds.returned]: '归还了',
  [deeds.earned]: '共享了',
}

/** Only such a share tells what it has brought in. */
export const hasEarned = ({ type, amount }: ActivityInfo) => Number(type) === deeds.earned && !!amount

export const actionWord = ({ type }: ActivityInfo) => actions[Number(type)] ?? ''

/** Leaves the first and last characters of a name and hides what is between them. */
export function maskedName(name = '') {
  const characters = [...name]
  const { length } = characters
  if (length < 3) return name
  const [before, after] = length > 4 ? [2, 2] : [length - 2, 1]
  const hidden = '*'.repeat(length > 4 ? length - 4 : 1)
  return characters.slice(0, before).join('') + hidden + characters.slice(-after).join('')
}

/** The ticker shows up to 99 entries, in a random order. */
export const tickerOrder = <T>(entries: readonly T[]) => shuffled(entries).slice(0, 99)
