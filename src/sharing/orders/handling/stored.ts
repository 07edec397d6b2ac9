import type { Decision } from './decisions'

declare module '@/phone/storage' {
  interface Stored {
    /** The sharer's decisions, handed to the ship-back page. */
    cancelBook: Decision[]
  }
}
