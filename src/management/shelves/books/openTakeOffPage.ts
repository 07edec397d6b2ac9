import { setStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'
import type { KeeperCopy } from '../keeperCopy'

/** Hands chosen copies to the page that takes them off. */
export function openTakeOffPage(copies: KeeperCopy[], warehouseCode: string) {
  setStorage('takeOffBookList', copies)
  return openPage('/pagesmanagement/takeoff/pages/bookTakeoff', { type: 'takeOffByShelf', warehouseCode })
}
