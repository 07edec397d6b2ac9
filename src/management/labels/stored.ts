import type { PrinterDevice } from '@/phone/printer'
import type { LabelItem } from './labelBatch'

declare module '@/phone/storage' {
  interface Stored {
    /** The labels for the print page, written anew for each batch. */
    printList: LabelItem[]
    /** The label printer that was last connected. */
    printerStorage: PrinterDevice
  }
}
