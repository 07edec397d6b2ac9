import type { KeeperCopy } from './keeperCopy'

declare module '@/phone/storage' {
  interface Stored {
    /** The copies for the page that moves them. */
    chooseBookList: KeeperCopy[]
    /** The copies for the page that takes them off. */
    takeOffBookList: KeeperCopy[]
  }
}
