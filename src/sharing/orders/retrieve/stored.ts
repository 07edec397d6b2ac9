export {}

declare module '@/phone/storage' {
  interface Stored {
    /** The sharer has read the rules of retrieving. */
    retrievalRuleDialog: true
  }
}
