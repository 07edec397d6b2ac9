export {}

declare module '@/phone/storage' {
  interface Stored {
    /** Personalised recommendations are allowed. */
    gexh: boolean
    // The manager account, left for the management pages.
    name: string
    vipDiscountCode: string
    /** The pavilions that the account manages, as codes joined by commas; "-1" for all. */
    belongWarehouseCode: string
    /** What the server last said of the managed pavilions; the me tab begins with it. */
    managerFlags: { isManagerAccount: boolean; isHaveBookStore: boolean }
    /** How many orders the me tab has shown last, and their common height in pixels; it keeps their place. */
    shownOrders: { count: number; height: number }
  }
}
