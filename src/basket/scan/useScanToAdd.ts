import { longToast } from '@/foundation/longToast'
import { isOnShelf, type BookItem } from '@/foundation/records/bookItem'
import { showToast } from '@/runtime/overlays'
import { cameraAllowed } from '@/shell/scan/scanDispatch'
import { readCode } from '@/shell/scan/scannedCode'
import { getData, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import { scanCode } from '@/phone/scanner'
import { setStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'
import { usePutAside } from './usePutAside'

/** For readers at a shelf: scans a copy's label, adds it to the basket and calls `added`. */
export function useScanToAdd(added: () => void) {
  const putAside = usePutAside()

  async function scanWithQrCode(itemId: string) {
    const reply = await getData<BookItem>('/client/bookShare/bookItemDetail', { itemId })
    if (!success(reply)) return
    const copy = reply.data
    if (!copy?.id) return longToast('未查询到图书相关信息')
    if (!isOnShelf(copy)) return longToast('当前图书已被借出/卖出')
    if (await putAside(copy)) added()
  }

  return useAction(async () => {
    if (!store.loginStatus) return openPage('/pages/index/login', { scene: 3 })
    if (!(await cameraAllowed({ explain: true }))) return
    const text = await scanCode()
    if (text === undefined) {
      // The camera has to be asked for again.
      setStorage('permissionCamera', 2)
      return showToast('扫码异常，请重新扫码', { duration: 1000 })
    }
    const code = readCode(text.trim(), ['copy'])
    if (code?.kind !== 'copy') return showToast('请扫描图书右上角的二维码', { duration: 1000 })
    await underway(scanWithQrCode(code.itemId))
  })
}
