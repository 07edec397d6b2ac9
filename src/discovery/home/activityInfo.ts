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

/** Up to so many entries in a random order. */
export function shuffled<T>(entries: readonly T[], most = 99): T[] {
  const left = [...entries]
  return Array.from(
    { length: Math.min(most, left.length) },
    () => left.splice(Math.floor(Math.random() * left.length), 1)[0]!,
  )
}
