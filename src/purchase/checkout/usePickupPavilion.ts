import { shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { pavilionDetail } from '@/foundation/records/pavilions'
import { getData, success } from '@/foundation/request'
import { getStorage, setStorage } from '@/phone/storage'

/** The pavilion that the reader picked last, kept in storage as `warseAddress`; at first one is chosen for them. */
export function usePickupPavilion() {
  const userHouse = shallowRef<Pavilion>()
  const newest = latest()

  async function find(): Promise<Pavilion | undefined> {
    const stored = getStorage('warseAddress')
    if (!stored || !stored.warehouseCode) return firstPavilion()
    const reply = await pavilionDetail(stored.warehouseCode, { flag: 'organizeNo' })
    return success(reply) ? (reply.data ?? undefined) : stored
  }

  async function readPavilion() {
    userHouse.value = (await newest(find())) ?? userHouse.value
  }

  return { userHouse, readPavilion }
}

/** A members-only pavilion that the reader has joined, else a public one; none in a region without public ones. */
async function firstPavilion() {
  const { latitude, longitude } = getStorage('cityName') ?? {}
  const [joined, open] = await Promise.all([
    getData<Pavilion[]>('/client/bookWarehouse/queryJoinInsideWarehouse', {
      latitude: latitude ?? '',
      longitude: longitude ?? '',
    }),
    getData<Pavilion[]>('/client/bookWarehouse/queryWithOutPage', { status: 1, warehouseTypeArr: '1,2,3' }),
  ])
  const first = open?.data?.[0] && (joined?.data?.[0] ?? open.data[0])
  if (first) setStorage('warseAddress', first)
  return first
}
