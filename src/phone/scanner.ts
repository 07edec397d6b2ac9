import { isNative } from './platform'

/** Two-dimensional codes, or the bars on the back of a book. */
export type CodeKind = 'qrCode' | 'barCode'

const service = () => (isNative ? import('./native/scanner') : import('./desk/scanner'))

/** The text of a code; undefined when the user went back or the camera may not be used. */
export const scanCode = async ({ kinds }: { kinds?: CodeKind[] } = {}): Promise<string | undefined> =>
  (await service()).scanCode(kinds)
