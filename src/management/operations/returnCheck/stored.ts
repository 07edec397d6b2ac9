import type { ListedCopy } from '../loans/keeperLoan'

declare module '@/phone/storage' {
  interface Stored {
    /** The copy of a batch check whose problems are being recorded, on its way there and back. */
    returnHeyanbook: ListedCopy
  }
}
