import type { Address } from '@/foundation/place/addressRules'

declare module '@/phone/storage' {
  interface Stored {
    refreshWaterfall: 1
    /** Id of the campaign whose popup has been shown. */
    isReadCurrentActivity: string
    /** The tab on which the sharing page opens. */
    hehe: string | number
    shBookConstructionSubsidyPage: string
    // What flows leave behind; the shell removes it when it shows.
    allNum: number
    /** What the share form held when it was left. */
    prePage: { remark?: string; [field: string]: unknown } | null
    /** Where a courier fetches shared books. */
    shareAddress: Address
  }
}
