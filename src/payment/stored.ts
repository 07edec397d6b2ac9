import type { SentOrder } from './useOrderRun'

declare module '@/phone/storage' {
  interface Stored {
    /** The loan is read on the premises. */
    isBorrowInStore: '1'
    sentOrders: SentOrder[]
  }
}
