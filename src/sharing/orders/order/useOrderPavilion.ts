import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { pavilionDetail } from '@/foundation/records/pavilions'
import { success } from '@/foundation/request'
import { fallbackPavilion, readLattice, type ReturnLattice } from '@/shell/pavilions/findPlace'
import { places, returnPlace } from '@/shell/pavilions/returnPlace'

/** The pavilion that receives a share. `forDropOff` also finds its drop lattice, and another pavilion if it is gone. */
export function useOrderPavilion({ forDropOff = false } = {}) {
  const scData = shallowRef<Pavilion>()
  /** The drop lattice, where the place is one. */
  const zhinenData = shallowRef<ReturnLattice>()
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const newest = latest()

  async function find(warehouseCode?: string | null) {
    const reply = await pavilionDetail(warehouseCode)
    if (!success(reply)) return { failed: true }
    if (!forDropOff) return { pavilion: reply.data }
    const pavilion = reply.data ?? (await fallbackPavilion('organizeNo'))
    const { type, latticeCode } = returnPlace(pavilion ?? {}, { isShare: true })
    if (type !== places.lattice || !latticeCode) return { pavilion }
    return { pavilion, lattice: await readLattice(latticeCode) }
  }

  async function warehousedetail(warehouseCode?: string | null) {
    if (!scData.value) state.value = 'loading'
    const found = await newest(find(warehouseCode))
    if (!found) return
    if (found.failed) return void (state.value = scData.value ? 'ready' : 'failed')
    scData.value = found.pavilion ?? undefined
    zhinenData.value = found.lattice ?? undefined
    state.value = 'ready'
  }

  return { scData, zhinenData, state, warehousedetail }
}
