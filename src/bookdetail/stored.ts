import type { Title } from '@/foundation/records/bookCategory'

declare module '@/phone/storage' {
  interface Stored {
    /** The order began with a scanned copy. */
    isSecondScanCode: 'isSecondScanCode'
    /** The titles with which the booklist editor starts. */
    deleteChangeList: Title[]
  }
}
