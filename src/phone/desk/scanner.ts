import { openPanel } from '@/runtime/overlays'
import type { CodeKind } from '../scanner'
import ScannerPanel from './scannerPanel.vue'

export const scanCode = (kinds: CodeKind[] = []): Promise<string | undefined> =>
  openPanel<string>(ScannerPanel, { kinds })
