import { ref } from 'vue'
import { relaunchTab, shellTabs } from '@/foundation/navigation/back'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { success } from '@/foundation/request'
import { codeRecord } from '@/foundation/share/codeRecord'
import { store } from '@/foundation/store'
import type { GatedPavilion } from '@/organisations/shared/warehouseAccess/useWarehouseAccess'
import { showModal } from '@/runtime/overlays'
import { pageStack, topPage, usePage } from '@/runtime/pages'
import {
  beginCheckout,
  type SettlementGroup,
  type SettlementRow,
} from '@/foundation/records/settlementHandOver'
import { pavilionDetail } from '@/foundation/records/pavilions'

interface ShareQRCodeDate {
  dataJson?: { warehouseCode?: string; bookList?: SettlementRow[] } | null
}

interface Scanned {
  /** The membership check; where it fails, it has shown the way to join. Nothing when it can't be made. */
  admits: (pavilion: GatedPavilion) => Promise<boolean | undefined>
  take: (group: SettlementGroup, pavilion: GatedPavilion & Pick<Pavilion, 'orderFetchType'>) => void
}

/** A checkout whose books come from a code that the reader has scanned. */
export function useScannedCheckout({ admits, take }: Scanned) {
  // No page of ours has opened it, and so none has done this.
  const page = usePage()
  if (page.query.scene) beginCheckout()
  let taken = false
  /** The pavilion lends to its members only, and the reader is none of them. */
  const needsMembership = ref(false)

  /** True once the checkout has its books; they are taken from the code only once. */
  async function scanCode(dataId: string): Promise<boolean> {
    store.setValue('verdoscope', 1)
    if (taken) return true
    const code = await codeRecord<ShareQRCodeDate>(dataId)
    if (!code) return false
    const { warehouseCode, bookList } = code.dataJson ?? {}
    if (!warehouseCode || !bookList?.length) {
      await showModal({
        title: '提示',
        content: '二维码已失效',
        showCancel: false,
        confirmText: '我知道了',
      })
      if (topPage() === page) await relaunchTab(shellTabs.home)
      return false
    }
    return scanCode2(warehouseCode, bookList)
  }

  async function scanCode2(warehouseCode: string, bookList: SettlementRow[]) {
    const reply = await pavilionDetail(warehouseCode, { flag: 'organizeNo' })
    if (!success(reply)) return false
    const pavilion = { ...reply.data, warehouseCode }
    const admitted = await admits(pavilion)
    needsMembership.value = admitted === false
    // By the time a late answer arrives, another checkout may have its books in storage.
    if (!admitted || !pageStack.includes(page)) return false
    take({ warehouse: pavilion.warehouse ?? '', warehouseCode, list: bookList }, pavilion)
    taken = true
    return true
  }

  return { scanCode, needsMembership }
}
