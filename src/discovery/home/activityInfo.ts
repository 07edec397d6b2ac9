import { shuffled } from '@/foundation/format/lists'
import type { Amount } from '@/foundation/money'

/** What another reader has just done. */
export interface ActivityInfo {
  userId?: string
  userName?: string
  userImage?: string
  /** 1 and 4 shared, 2 borrowed, 3 returned */
  type: number | string
  categoryName?: string
  /** What a share has brought in, for type 4. */
  amount?: Amount
}

const actions: Record<number, string> = { 1: '共享了', 2: '借阅了', 3: '归还了', 4: '共享了' }

/** Only such a share tells what it has brought in. */
export const hasEarned = ({ type, amount }: ActivityInfo) => Number(type) === 4 && !!amount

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
