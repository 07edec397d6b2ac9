import { openPanel } from '@/runtime/overlays'
import type { ShareContent, ShareTarget } from '../sharing'
import SharePanel from './sharePanel.vue'

export const share = async (content: ShareContent, target: ShareTarget): Promise<boolean> =>
  (await openPanel<boolean>(SharePanel, { content, target })) === true
