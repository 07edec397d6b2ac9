export {}

declare module '@/phone/storage' {
  interface Stored {
    /** Purchases of borrowed books whose payment was tried, with the loan's items in them. */
    buyOuts: [orderSecondId: string, orderItemIds: string[]][]
  }
}
