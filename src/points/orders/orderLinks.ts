import { phonelian } from '@/foundation/device/phoneServices'
import { wholeAddress } from '@/foundation/place/addressRules'
import { pavilionDetail } from '@/foundation/records/pavilions'
import { showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import type { OrderProduct } from '../shared/orderProduct'
import { openCheckout, type HaowuLine } from '../shared/product'

/** The pavilion at which goods are collected; nothing when it can't be read. */
export async function fetchStoreInfo(warehouseCode: string) {
  const pavilion = (await pavilionDetail(warehouseCode)).data
  if (!pavilion) return
  return {
    name: pavilion.warehouse ?? '',
    address: pavilion.addressFullName || wholeAddress(pavilion),
    hours: pavilion.workTime ?? '',
    phone: pavilion.contactNumber || (pavilion as { mobile?: string | null }).mobile || '',
  }
}

export type StoreInfo = NonNullable<Awaited<ReturnType<typeof fetchStoreInfo>>>

export const callStore = (store?: StoreInfo) =>
  store?.phone ? phonelian(store.phone) : showToast('暂无门店电话')

export const openApplicableStores = (codes: string, lines: readonly { productId: string }[] = []) =>
  openPage('/pagesPoints/pointsMall/applicableStores', {
    title: '适用门店',
    codes: codes || undefined,
    productId: lines.flatMap(({ productId }) => productId || []).join(),
  })

export const checkOutAgain = (
  { warehouseCode, warehouseName }: OrderProduct,
  list: HaowuLine[],
  id: string,
) => openCheckout({ warehouseCode, warehouseName, pickupWarehouseCodes: warehouseCode, list }, id)
