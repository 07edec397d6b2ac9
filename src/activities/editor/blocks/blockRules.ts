import type { Block } from '@/foundation/records/activityBlocks'
import { cut } from '@/foundation/textLimit'

export type Content = Pick<Block, 'type' | 'value'>

export interface Limits {
  /** Characters of all texts together. */
  maxTotalLength: number
  pictures: number
  /** The toast for saving nothing. */
  emptyText: string
}

export const textLength = (blocks: readonly Content[]) =>
  blocks.reduce((sum, { type, value }) => sum + (type === 'text' ? value.length : 0), 0)

export const pictureCount = (blocks: readonly Content[]) =>
  blocks.filter(({ type }) => type === 'image').length

/** Cuts the typed block by what all texts together are too long; true when it was cut. */
export function cutExcess(blocks: readonly Content[], typed: Content, most: number) {
  const excess = textLength(blocks) - most
  if (excess > 0) typed.value = cut(typed.value, Math.max(0, typed.value.length - excess))
  return excess > 0
}

export function saveFault(blocks: readonly Content[], { maxTotalLength, pictures, emptyText }: Limits) {
  if (!blocks.length) return emptyText
  if (textLength(blocks) > maxTotalLength) return '文字已达上限'
  if (pictureCount(blocks) > pictures) return `最多上传${pictures}张图片`
}
