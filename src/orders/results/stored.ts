export {}

declare module '@/phone/storage' {
  interface Stored {
    /** A share order's page loads again. */
    resetShareOrderResult: '1'
  }
}
