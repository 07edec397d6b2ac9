import type { Amount } from '@/foundation/money'
import { jiaoyan } from '@/foundation/place/addressRules'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import { isIn } from '../orders/cardOrderCodes'

/** The invoice that is asked for with an order of reading cards. */
export interface InvoiceForm {
  /** See `invoiceKind`. Not the order's `invoiceType`, which says whether there is an invoice. */
  invoiceType: number
  /** See `payerTypes`. */
  riseType: number
  /** To whom it is made out, and a company's taxpayer number. */
  invoiceRise: string
  dutyParagraph: string
  enterpriseAddress: string
  enterprisePhone: string
  /** The company's bank. */
  bankDeposit: string
  bankAccount: string
  receiptPhone: string
  receiptEmail: string
  invoiceContext: string
}

export type Invoice = Sparse<InvoiceForm> & { status?: Code; orderMoney?: Amount }

export const invoiceKind = { none: -1, electronic: 1, paper: 2 } as const

/** To whom an invoice is made out. */
export const payerTypes = { person: 1, company: 2 } as const

export const invoiceStatus = { notStarted: 1, due: 2, issued: 3, cancelled: 6 } as const

const invoiceStatusNames = ['待开始', '待开票', '已开票', '待作废', '已作废', '已取消']

export const isElectronic = ({ invoiceType }: Invoice) => Number(invoiceType) === invoiceKind.electronic
export const isCompany = ({ riseType }: Invoice) => Number(riseType) === payerTypes.company

export const kindName = (invoiceType: Invoice['invoiceType']) =>
  isElectronic({ invoiceType }) ? '电子普通发票' : '纸质普通发票'

/** The form as it was left the last time. Paper invoices travel with physical cards only. */
export function startForm(last: InvoiceForm | undefined, physical: boolean): InvoiceForm {
  const form = {
    invoiceType: invoiceKind.electronic,
    riseType: payerTypes.person,
    invoiceRise: '',
    dutyParagraph: '',
    enterpriseAddress: '',
    enterprisePhone: '',
    bankDeposit: '',
    bankAccount: '',
    receiptPhone: '',
    receiptEmail: '',
    invoiceContext: '商品明细',
    ...last,
  }
  if (!physical && form.invoiceType !== invoiceKind.none) form.invoiceType = invoiceKind.electronic
  return form
}

/** The first thing that is wrong with the form, if anything. */
export function invoiceFault(form: InvoiceForm): string | undefined {
  if (!form.invoiceRise) return '发票抬头不能为空'
  if (isCompany(form) && !form.dutyParagraph) return '税号不能为空'
  if (!isElectronic(form)) return
  if (isCompany(form)) {
    if (!form.receiptPhone) return '收票人手机号不能为空'
    if (!form.receiptEmail) return '收票人邮箱不能为空'
    return
  }
  if (!jiaoyan('mobile').test(form.receiptPhone)) return '请输入正确的收票人手机号'
  if (!jiaoyan('email').test(form.receiptEmail)) return '请输入正确的收票人邮箱'
}

/** An invoice that hasn't started is due as soon as its order is no longer unpaid. */
export function progressOf(invoice: Invoice, orderStatus: Code) {
  const given = Number(invoice.status)
  const isDue = given === invoiceStatus.notStarted && !isIn({ status: orderStatus }, 'unpaid')
  const status = isDue ? invoiceStatus.due : given
  const texts = isElectronic(invoice)
    ? ['我们将尽快开票，请您耐心等待', '电子发票已发送到收票人邮箱']
    : ['纸质发票将随阅读卡-同发出，请您耐心等待', '纸质发票已随阅读卡-同发出']
  return {
    name: invoiceStatusNames[status - 1],
    text: ['支付订单后我们将尽快为您开票', ...texts][status - 1],
  }
}
