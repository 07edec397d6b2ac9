import { computed, ref, shallowRef } from 'vue'
import type { BookWarehouse } from '@/foundation/records/bookWarehouse'
import { lastPosition, nearestPavilions } from '@/foundation/records/pavilions'
import { latest } from '@/foundation/async/latest'
import { getData, type Rows } from '@/foundation/request'
import { getStorage, removeStorage } from '@/phone/storage'
import { places, returnPlace } from './returnPlace'

export interface ReturnLattice {
  latticeCode: string
  shelfCode: string
  smartLockId?: string | null
}

/** The pavilions that take each other's books back. */
export async function returnGroup(warehouseCode: string) {
  const path = '/client/bookWarehouse/queryWarehouseReturnGroupByWarehouseCode'
  return (await getData<Rows<BookWarehouse>>(path, { warehouseCode }))?.data
}

/** The pavilion itself while it is in service, else one that stands in for it. */
async function inService(warehouseCode: string): Promise<BookWarehouse | undefined> {
  const reply = await getData<BookWarehouse | null>('/client/bookWarehouse/detail', { warehouseCode })
  if (!reply || Number(reply.data?.status) === 1) return reply?.data ?? undefined
  const group = await returnGroup(warehouseCode)
  if (!group || group.list.length) return group?.list[0]
  if (lastPosition().latitude) return (await nearestPavilions({ limit: 1 }))?.data[0]
  return (await getData<BookWarehouse>('/client/bookWarehouse/queryCenterWarehouseByRegionId'))?.data
}

/** A lattice, the pavilion's first one without a code. `null`: there is none; nothing: nobody has answered. */
async function findLattice(warehouseCode: string, code: string): Promise<ReturnLattice | null | undefined> {
  const ask = <T>(path: string, fields: object) => getData<T>(path, fields, undefined, true)
  const first = async () =>
    (await ask<Rows<ReturnLattice> | null>('/client/bookLattice/query', { warehouseCode }))?.data?.list[0]
  const latticeCode = code || (await first())?.latticeCode
  if (!latticeCode) return null
  const lattice = await ask<ReturnLattice | null>('/client/bookLattice/detail', { latticeCode })
  if (!lattice?.data) return lattice && null
  const { shelfCode } = lattice.data
  const shelf = await ask('/client/bookShelf/detail', { shelfCode })
  return shelf && (shelf.data ? lattice.data : null)
}

/** Where books are brought: the pavilion, and the place in it. */
export function useReturnPavilion(isShare: boolean) {
  /** The pavilion that was chosen; while that one is closed, another takes the books. */
  const warehouseCode = ref('')
  /** The one that has lent them. */
  const warehouseCodeTemp = ref('')
  const scData = shallowRef<BookWarehouse>()
  const zhinenData = shallowRef<ReturnLattice>()
  const newest = latest()

  const placeIn = (pavilion: BookWarehouse) =>
    returnPlace(pavilion, { isShare, isHome: pavilion.warehouseCode === warehouseCodeTemp.value })
  const place = computed(() => scData.value && placeIn(scData.value))

  async function find() {
    const pavilion = await inService(warehouseCode.value)
    if (!pavilion) return {}
    const { type, latticeCode } = placeIn(pavilion)
    const lattice = type === places.lattice ? await findLattice(pavilion.warehouseCode, latticeCode) : null
    return lattice === undefined ? {} : { pavilion, lattice }
  }

  /** Takes up what the reader has picked elsewhere. True once it is known where the books go. */
  async function locate() {
    const picked = isShare ? undefined : getStorage<BookWarehouse>('warseAddress')
    if (picked) {
      removeStorage('warseAddress')
      warehouseCode.value = picked.warehouseCode
      scData.value = undefined
    }
    if (scData.value) return true
    const found = await newest(find())
    if (!found?.pavilion) return false
    scData.value = found.pavilion
    zhinenData.value = found.lattice ?? undefined
    return true
  }

  return { warehouseCode, warehouseCodeTemp, scData, zhinenData, place, locate }
}
