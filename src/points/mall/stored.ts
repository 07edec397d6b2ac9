export {}

declare module '@/phone/storage' {
  interface Stored {
    /** The mall's list has opened a product and is not reloaded on the way back. */
    skipMallListRefresh: 1
  }
}
