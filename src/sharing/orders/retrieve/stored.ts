export {}

declare module '@/phone/storage' {
  interface Stored {
    /** The sharer has read the rules of retrieving. */
    retrievalRuleDialog: true
    /** The waiting orders whose code a keeper has scanned: their record doesn't say so. */
    scannedRetrievals: string[]
  }
}
