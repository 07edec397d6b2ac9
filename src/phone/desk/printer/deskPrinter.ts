import { shallowReactive } from 'vue'
import type { Page } from '@/runtime/pages'
import type { PrinterDevice } from '../../printer'

/** What a search finds: two printers, and something else as in any room. */
export const devices: PrinterDevice[] = [
  { name: 'B1-H0001', address: 'B1:00:00:00:00:01', deviceType: 2 },
  { name: '蓝牙音箱', address: 'A0:00:00:00:00:01', deviceType: 2 },
  { name: 'B1-H0002', address: 'B1:00:00:00:00:02', deviceType: 2 },
]

export const deskPrinter = shallowReactive({
  isOn: true,
  connection: undefined as { name: string; onLost: () => void } | undefined,
  /** The latest labels, newest first. */
  labels: [] as { number: number; picture: string }[],
  /** The page that used the printer last. */
  usedOn: undefined as Page | undefined,
})

export const hangUp = () => void (deskPrinter.connection = undefined)

export function takeLabel(picture: string) {
  const number = (deskPrinter.labels[0]?.number ?? 0) + 1
  deskPrinter.labels = [{ number, picture }, ...deskPrinter.labels.slice(0, 99)]
}

export function switchPower() {
  const { connection } = deskPrinter
  deskPrinter.isOn = !deskPrinter.isOn
  hangUp()
  connection?.onLost()
}
