import { reactive, shallowRef } from 'vue'
import { Lock, type LockHardware } from './lock'

/** A smart cabinet of a pavilion: side by side, its doors. */
export interface CabinetHardware {
  name: string
  warehouse: string
  doors: LockHardware[]
}

interface Cabinet {
  name: string
  warehouse: string
  doors: Lock[]
}

export const cabinets = shallowRef<Cabinet[]>([])

/** All cabinets that the local server knows stand within reach of the desk; their doors stay as they are left. */
export const loadCabinets = () => load().catch(() => undefined)

/** A keeper may have bound the lock to other lattices since it was last seen. */
function lockFor(hardware: LockHardware) {
  const known = allLocks().find((lock) => lock.hardware.address === hardware.address)
  return known ? Object.assign(known, { hardware }) : (reactive(new Lock(hardware)) as Lock)
}

async function load() {
  const reply = await fetch('/desk/cabinets')
  const { data } = (await reply.json()) as { data: CabinetHardware[] }
  cabinets.value = data.map((cabinet) => ({
    ...cabinet,
    doors: cabinet.doors.map(lockFor),
  }))
}

export const allLocks = () => cabinets.value.flatMap(({ doors }) => doors)
