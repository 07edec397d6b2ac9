import type { CheckSettlement } from './buying/cardSeries'
import type { InvoiceForm } from './invoices/invoice'

declare module '@/phone/storage' {
  interface Stored {
    /** The reading cards that go to their checkout. */
    checkSettlement: CheckSettlement
    /** The invoice asked for with that purchase, and the form as it was last confirmed. */
    operateInvoice: InvoiceForm
    operateInvoice2: InvoiceForm
  }
}
