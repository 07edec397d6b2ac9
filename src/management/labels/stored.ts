import type { PrinterDevice } from '@/phone/printer'
import type { LabelItem } from './labelBatch'

declare module '@/phone/storage' {
  interface Stored {
    /** The labels for the print page, written anew for each batch. */
    printList: LabelItem[]
    /** The printer that the check of a share was last connected to. */
    printerStorage: PrinterDevice
  }
}
