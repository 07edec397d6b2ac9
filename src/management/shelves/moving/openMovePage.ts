import { setStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'
import type { KeeperCopy } from '../keeperCopy'

/** Hands copies to the page that moves them. `delta`: how many pages it goes back afterwards, by default one. */
export function openMovePage(copies: KeeperCopy[], query: { delta?: number; warehouseCode: string }) {
  setStorage('chooseBookList', copies)
  return openPage('/pagesmanagement/bookManagement/changeShelf', query)
}
