import { getStorage, setStorage } from '@/phone/storage'
import { writeClipboard } from '@/phone/clipboard'
import { openMap } from '@/phone/map'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { addressFault, wholeAddress, type Address, type PlaceNames } from './addressRules'
import { goRoute } from '../navigation/navigation'
import { getData, post, success, type Rows } from '../request'

/** A page of the user's addresses; without an answer an empty one, after a failure nothing. */
export async function getAddress(pageNum: number): Promise<Rows<Address> | undefined> {
  const reply = await getData<Rows<Address>>(
    '/client/address/query',
    { pageNum, pageSize: 20 },
    undefined,
    true,
  )
  if (reply && !success(reply)) return undefined
  return reply?.data?.list ? reply.data : { list: [] }
}

/**
 * Opens a checkout: its first address, and with a pavilion code the pavilion too, are left in storage for it.
 * False when they could not be had.
 */
export async function setAddress(target: string, flag?: unknown, warehouseCode?: string): Promise<boolean> {
  const withPavilion = flag && warehouseCode
  const [addresses, pavilion] = await Promise.all([
    getAddress(1),
    withPavilion ? getData('/client/bookWarehouse/detail', { warehouseCode }) : undefined,
  ])
  if (!addresses) return false
  setStorage('address', addresses.list[0] ?? {})
  if (withPavilion) {
    if (!success(pavilion)) return false
    setStorage('warseAddressfind', pavilion.data)
  }
  return goRoute(target)
}

/** Makes an address the one that checkouts begin with. */
export const changeDefaultAdress = (id: string) =>
  post('/client/address/updateDefault', { id, userId: getStorage<string>('userId') })

/** 1 for a complete address; else 0, and the user is told what is missing. */
export function judgeAddress(address: Address): 0 | 1 {
  const fault = addressFault(address)
  if (fault) showToast(fault, { duration: 2000 })
  return fault ? 0 : 1
}

/** Shows a place in the phone's map. */
export async function copy(place: PlaceNames & { latitude?: string | number; longitude?: string | number }) {
  showLoading('加载中')
  try {
    await openMap({
      latitude: Number(place.latitude),
      longitude: Number(place.longitude),
      name: place.address ?? '',
      address: wholeAddress(place),
    })
  } finally {
    hideLoading()
  }
}

/** Puts an address, or with "wuliu" a tracking number, on the clipboard. */
export function copyyes(value: string, kind: 'wuliu'): Promise<void>
export function copyyes(value: PlaceNames): Promise<void>
export async function copyyes(value: string | PlaceNames) {
  const copied = await writeClipboard(typeof value === 'string' ? value : wholeAddress(value))
  showToast(copied ? '复制成功' : '复制失败')
}
