import type { ActivityInfo } from './home/activityInfo'

declare module '@/phone/storage' {
  interface Stored {
    historyList: { categoryName: string }[]
    /** The home tab's ticker, and the day for which it was fetched. */
    activityInfo: ActivityInfo[]
    today: string
    /** The region picker sent the user away: 1 to the location settings, "2" to the app's permissions. */
    xitoNeidinwei: 1 | '2'
    /** Flags for the finder: reload the list; take over `warseAddressfind`. */
    refresh: string | number
    gowarehouse: string | number
  }
}
