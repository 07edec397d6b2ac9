import { parseJson } from '../format/json'
import type { Sparse } from './sparse'

/** A piece of an activity's introduction or summary. */
export interface Block {
  type: 'text' | 'image'
  /** The text, or an image id. */
  value: string
  /** The editor's delete control is open; false in saved lists. */
  show: boolean
  index: number
}

const listIn = (text: string): unknown => (text.startsWith('[') && parseJson(text)) || text

/** The blocks of an introduction or summary. A text that is no JSON array, as in older records, is one text block. */
export function activityBlockList(stored: unknown): Block[] {
  const content = typeof stored === 'string' ? listIn(stored) : stored
  const list: (Sparse<Block> | null)[] = Array.isArray(content) ? content : []
  // "[2025]" parses, but was typed as text.
  const isText =
    typeof stored === 'string' && (content === stored || list.some((one) => typeof one !== 'object'))
  return (isText ? [{ type: 'text' as const, value: stored }] : list)
    .flatMap((block) => (block?.value && (block.type === 'text' || block.type === 'image') ? block : []))
    .map(({ type, value }, index) => ({ type: type!, value: String(value), show: false, index }))
}
