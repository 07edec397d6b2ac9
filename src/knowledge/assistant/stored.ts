export {}

declare module '@/phone/storage' {
  interface Stored {
    /** The assistant's message that the selection page shows. */
    selectContent: string
  }
}
