import type { ReturnBookList } from './shared/orderLoan'

declare module '@/phone/storage' {
  interface Stored {
    returnBookList: ReturnBookList
    /** The last door: 1 opened, 2 did not. */
    openLockStatus: 1 | 2
    /** The last lock's battery, in percent. */
    electricity: number
  }
}
