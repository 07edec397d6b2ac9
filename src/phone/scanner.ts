import { goOnFor } from '@/runtime/asker'
import { topPage } from '@/runtime/openPages'
import { isNative } from './platform'

/** Two-dimensional codes, or the bars on the back of a book. */
export type CodeKind = 'qrCode' | 'barCode'

const service = () => (isNative ? import('./native/scanner') : import('./desk/scanner'))

interface ScanOptions {
  kinds?: CodeKind[]
  /** Called when the scanner itself failed, rather than being closed by the user. */
  onFail?: () => void
}

let scanning = false

/** The text of a code; undefined when the user went back, the camera may not be used or is scanning already. */
export async function scanCode({ kinds, onFail }: ScanOptions = {}): Promise<string | undefined> {
  if (scanning) return undefined
  scanning = true
  try {
    return await (await service()).scanCode(kinds)
  } catch (error) {
    if (!/cancel/i.test(String((error as Error | undefined)?.message))) onFail?.()
    return undefined
  } finally {
    scanning = false
    // Who has scanned a code waits for what is asked about it.
    goOnFor({ kind: 'person', page: topPage() })
  }
}
