import { shallowReactive } from 'vue'
import type { Page } from '@/runtime/pages'

/** The layers that are open, over all pages. */
const open = new Set<number>()

/** Reserves a z-index above all open layers, so that the last one opened is on top. */
export function raiseLayer() {
  const height = Math.max(100, ...open) + 1
  open.add(height)
  return height
}

export const lowerLayer = (height: number) => void open.delete(height)

/** The mounted `m-loading` instances. */
export const overlays = shallowReactive<{ page: Page }[]>([])
