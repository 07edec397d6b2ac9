import { ref } from 'vue'
import { getData, type Reply } from '@/foundation/request'
import { store } from '@/foundation/store'
import { useBorrowGate } from '@/organisations/shared/warehouseAccess/useBorrowGate'
import { showModal, showToast } from '@/runtime/overlays'
import { relaunchPage } from '@/runtime/pages'
import type { SettlementRow } from '@/foundation/records/settlementHandOver'
import { pavilionDetail } from '@/foundation/records/pavilions'
import type { Checkout } from './useCheckout'

interface ShareQRCodeDate {
  dataJson?: { warehouseCode?: string; bookList?: SettlementRow[] } | null
}

/** A checkout whose books come from a code that the reader has scanned. */
export function useScannedCheckout(checkout: Checkout) {
  const canBorrow = useBorrowGate()
  /** The pavilion lends to its members only, and the reader is none of them. */
  const needsMembership = ref(false)

  /** True once the checkout has its books; they are taken from the code only once. */
  async function scanCode(dataId: string): Promise<boolean> {
    if (checkout.groups.length) return true
    const path = '/client/WechatApplet/getShareQRCodeDate'
    const code = (await getData(path, { dataId })) as (Partial<Reply> & ShareQRCodeDate) | '' | undefined
    if (code === undefined) return false
    // The record comes without an envelope; an envelope with a failure says nothing about the code.
    if (code && code.resultCode && code.resultCode !== '000000') {
      showToast(code.resultDes ?? '', { duration: 2000 })
      return false
    }
    const { warehouseCode, bookList } = (code && code.dataJson) || {}
    if (!warehouseCode || !bookList?.length) {
      await showModal({
        title: '提示',
        content: '二维码已失效',
        showCancel: false,
        confirmText: '我知道了',
      })
      store.setIndexPage(0)
      await relaunchPage('/pages/index/index')
      return false
    }
    return scanCode2(warehouseCode, bookList)
  }

  async function scanCode2(warehouseCode: string, bookList: SettlementRow[]) {
    const reply = await pavilionDetail(warehouseCode)
    if (!reply) return false
    const pavilion = reply.data
    needsMembership.value = !(await canBorrow({ ...pavilion, warehouseCode }))
    if (needsMembership.value) return false
    checkout.findBooks = true
    checkout.groups = [{ warehouse: pavilion?.warehouse ?? '', warehouseCode, list: bookList }]
    checkout.write()
    return true
  }

  return { scanCode, needsMembership }
}
