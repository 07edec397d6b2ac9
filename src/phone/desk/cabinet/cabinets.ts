import { reactive, shallowRef } from 'vue'
import { Lock, type LockHardware } from './lock'

/** A smart cabinet of a pavilion: side by side, its doors. */
export interface CabinetHardware {
  shelfCode: string
  warehouse: string
  doors: LockHardware[]
}

export interface Cabinet {
  shelfCode: string
  warehouse: string
  doors: Lock[]
}

export const cabinets = shallowRef<Cabinet[]>([])

let loaded: Promise<void> | undefined

/** All cabinets that the local server knows stand within reach of the desk; their doors stay as they are left. */
export const loadCabinets = () => (loaded ??= load().catch(() => void (loaded = undefined)))

async function load() {
  const reply = await fetch('/desk/cabinets')
  const { data } = (await reply.json()) as { data: CabinetHardware[] }
  cabinets.value = data.map((cabinet) => ({
    ...cabinet,
    doors: cabinet.doors.map((hardware) => reactive(new Lock(hardware)) as Lock),
  }))
}

export const allLocks = () => cabinets.value.flatMap(({ doors }) => doors)
