import type { Decision } from './decisions'
import type { UnpaidShipBack } from './unpaidShipBacks'

declare module '@/phone/storage' {
  interface Stored {
    /** The sharer's decisions, handed to the ship-back page. */
    cancelBook: Decision[]
    unpaidShipBack: UnpaidShipBack[]
  }
}
