import type { DropOffPoint, OrganizeGroup } from './shared/organizeGroup'

declare module '@/phone/storage' {
  interface Stored {
    /** The chosen donation group, with its position in the list. */
    selectgroup: OrganizeGroup & { scSelectIndex: number }
    /** The drop-off point of that group, and the one for a personal donation. */
    warseAddresstt: DropOffPoint
    warseAddressgr: DropOffPoint
    /** The partner-shop promotion goes on to the application records. */
    toStoreList: unknown
  }
}
