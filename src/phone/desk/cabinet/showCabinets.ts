import { createApp, type App } from 'vue'
import { topPage } from '@/runtime/pages'
import CabinetPanel from './cabinetPanel.vue'
import { inUse, usedOn } from './cabinetUse'
import type { Lock } from './lock'

let panel: App | undefined

/** Lets a person at a desk see the cabinets, beside the app or over it, while its page has to do with them. */
export function showCabinets(lock?: Lock) {
  usedOn.value = topPage()
  if (lock) inUse.value = lock
  if (panel) return
  panel = createApp(CabinetPanel)
  panel.mount(document.body.appendChild(document.createElement('aside')))
}
