import { isNative } from './platform'

/** Two-dimensional codes, or the bars on the back of a book. */
export type CodeKind = 'qrCode' | 'barCode'

const service = () => (isNative ? import('./native/scanner') : import('./desk/scanner'))

let scanning = false

/** The text of a code; undefined when the user went back, the camera may not be used or is scanning already. */
export async function scanCode({ kinds }: { kinds?: CodeKind[] } = {}): Promise<string | undefined> {
  if (scanning) return undefined
  scanning = true
  try {
    return await (await service()).scanCode(kinds)
  } finally {
    scanning = false
  }
}
