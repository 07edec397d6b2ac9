export {}

declare module '@/phone/storage' {
  interface Stored {
    /** The wallet's tab that was chosen last: 0 coupons, 1 cards. */
    cardVoucherIndex: number
  }
}
