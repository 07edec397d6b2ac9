import { labelBitmap, type Label, type LabelImage, type LabelText } from './labelBitmap'
import { isNative } from './platform'

export interface PrinterDevice {
  name: string
  address: string
  deviceType: number
}

interface PrintJob {
  totalCount: number
  density: number
  /** 1: labels with gaps between them. */
  labelType: number
  /** 1: thermal paper. */
  printMode: number
}

interface PrinterResult {
  code: number
}

export const printerCodes = { done: 0, failed: -1, connectionLost: 23 }

/** The way to a printer. Whatever fails rejects. */
export interface PrinterLink {
  /** False while Bluetooth is off or not allowed. */
  openAdapter(): Promise<boolean>
  search(): Promise<PrinterDevice[]>
  connect(device: PrinterDevice, onLost: () => void): Promise<void>
  disconnect(): Promise<void>
  startJob(job: PrintJob): Promise<void>
  /** The job ends with its last label, or with the first that fails. */
  print(bitmap: HTMLCanvasElement, quantity: number): Promise<void>
}

let link: PrinterLink | undefined
let closing: Promise<unknown> | undefined
let board: Label = { width: 0, height: 0, elements: [] }
let onError: ((error: PrinterResult) => void) | undefined

async function loadLink() {
  await closing
  return (link ??= (await (isNative ? import('./native/printer') : import('./desk/printer/link'))).link)
}

const attempt = (work: (link: PrinterLink) => Promise<unknown>): Promise<PrinterResult> =>
  loadLink()
    .then(work)
    .then(
      () => ({ code: printerCodes.done }),
      () => ({ code: printerCodes.failed }),
    )

/** The Bluetooth label printer: one connection and one drawing board. No call rejects; `code` 0 is success. */
export const printer = {
  /** Drops the connection, without reporting it as lost. */
  async close() {
    await (closing = link?.disconnect().catch(() => undefined))
  },

  /** Replaces the listener for errors that come outside a call, such as a lost connection. */
  didReadPrintErrorInfo(listener: (error: PrinterResult) => void) {
    onError = listener
  },

  openAdapter: () =>
    loadLink()
      .then((link) => link.openAdapter())
      .catch(() => false),

  /** Every device nearby, printer or not. */
  getBluetoothDevices: (): Promise<PrinterDevice[]> =>
    loadLink()
      .then((link) => link.search())
      .catch(() => []),

  openPrinterByDevice: (device: PrinterDevice) =>
    attempt((link) => link.connect(device, () => onError?.({ code: printerCodes.connectionLost }))),

  startJob: (job: PrintJob) => attempt((link) => link.startJob(job)),

  initDrawingBoard({ width, height }: Omit<Label, 'elements'>) {
    board = { width, height, elements: [] }
  },

  drawLabelImage: (image: LabelImage) => void board.elements.push(image),

  drawLabelText: (text: LabelText) => void board.elements.push(text),

  generateLabelJson: () => JSON.stringify(board),

  printData: (label: string, { printQuantity }: { printQuantity: number }) =>
    attempt(async (link) => link.print(await labelBitmap(JSON.parse(label) as Label), printQuantity)),
}
