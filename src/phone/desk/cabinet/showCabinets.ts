import { createApp, shallowRef, type App } from 'vue'
import { topPage, type Page } from '@/runtime/pages'
import CabinetPanel from './cabinetPanel.vue'
import type { Lock } from './lock'

/** The page that used Bluetooth last, and the lock it talked to. */
export const usedOn = shallowRef<Page>()
export const inUse = shallowRef<Lock>()

let panel: App | undefined

/** Lets a person at a desk see the cabinets, beside the app or over it, while its page has to do with them. */
export function showCabinets(lock?: Lock) {
  usedOn.value = topPage()
  if (lock) inUse.value = lock
  if (panel) return
  panel = createApp(CabinetPanel)
  panel.mount(document.body.appendChild(document.createElement('aside')))
}
