import { createApp } from 'vue'
import { topPage } from '@/runtime/pages'
import type { PrinterLink } from '../../printer'
import { deskPrinter, devices, hangUp, takeLabel } from './deskPrinter'
import PrinterPanel from './printerPanel.vue'

let isMounted = false

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

function showPrinter() {
  deskPrinter.usedOn = topPage()
  if (isMounted) return
  isMounted = true
  createApp(PrinterPanel).mount(document.body.appendChild(document.createElement('aside')))
}

function needConnection() {
  if (!deskPrinter.connection) throw new Error('no printer is connected')
}

/** In place of the label printer: its labels come out in a panel, where it can also be switched off. */
export const link: PrinterLink = {
  async openAdapter() {
    showPrinter()
    return true
  },

  async search() {
    await pause(400)
    return deskPrinter.isOn ? devices : []
  },

  async connect({ address }, onLost) {
    showPrinter()
    await pause(200)
    const device = deskPrinter.isOn && devices.find((one) => one.address === address)
    if (!device) throw new Error('the printer does not answer')
    deskPrinter.connection = { name: device.name, onLost }
  },

  disconnect: async () => hangUp(),

  startJob: async () => needConnection(),

  async print(bitmap, quantity) {
    for (let count = 0; count < quantity; count++) {
      await pause(400)
      needConnection()
      takeLabel(bitmap.toDataURL())
    }
  },
}
