export {}

declare module '@/phone/storage' {
  interface Stored {
    // The pavilion that the management side works on; see pavilionContext.ts.
    codeWarehouse: string
    warehouseName: string
    warehouseType: string | number
    ownerId: string
    ownerType: string | number
    /** The text on the pavilion's book labels. */
    latticeName: string

    /** A share order was opened from the to-do list: its shelving ends on the management home. */
    isBackToHome: true
    /** See labelsDue.ts; by share order. */
    labelsDue: Record<string, Record<string, number>>
    /** Set before a scanner, picker or video covers the check, which then skips one reload. */
    videoTitle: string
  }
}
