import { shallowReactive } from 'vue'
import type { Page } from '@/runtime/pages'

/** The layers that are open, over all pages. */
const open = new Set<number>()

/** A height above every open layer: what opened last lies on top, wherever it stands in the page. */
export function raiseLayer() {
  const height = Math.max(100, ...open) + 1
  open.add(height)
  return height
}

export const lowerLayer = (height: number) => void open.delete(height)

/** The waiting overlays that stand on pages. */
export const overlays = shallowReactive<{ page: Page }[]>([])
