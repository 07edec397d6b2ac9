import type { Sparse } from '@/foundation/records/sparse'
import { getData, success, type Reply } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import type { LoanOrderItem } from '@/loans/shared/loanOrderItem'
import type { BookShare } from '@/sharing/shared/bookShare'
import { carriedId, carriesLoan, carriesUsedBooks, type ExpressTransOrder } from './expressTransOrder'

/** Of a loan, a purchase or a share. */
type Customer = Sparse<{
  userName: string
  ownerName: string
  shareBookNo: string | number
  addressPhone: string
  mobile: string
}>

const ofLoan = <T>(what: 'detail' | 'items', orderId: unknown) =>
  getData<T>(`/client/applet/orderLoan/${what}`, { orderId })
const ofUsedBooks = <T>(what: 'detail' | 'items', orderId: unknown) =>
  getData<T>(`/client/applet/orderSecond/${what}`, { orderId })

/** What a share calls `shareBookNo` is the number of its books. */
async function ofShare(shareId: unknown) {
  const path = '/client/applet/bookShare/detail'
  const reply = await getData<Customer & Pick<BookShare, 'ownerShareBookNo'>>(path, { shareId })
  return reply.data ? { ...reply, data: { ...reply.data, shareBookNo: reply.data.ownerShareBookNo } } : reply
}

/** A transfer doesn't tell a loan from a purchase, so both are asked; the first that has something counts. */
async function ofEither<T>(
  what: 'detail' | 'items',
  orderId: unknown,
  isFilled: (data: Reply<T>['data']) => boolean,
) {
  const loan = await ofLoan<T>(what, orderId)
  if (!success(loan)) return
  const used = await ofUsedBooks<T>(what, orderId)
  return isFilled(loan.data) ? loan : used
}

export function askCustomer(order: ExpressTransOrder) {
  const id = carriedId(order)
  if (carriesLoan(order))
    return order.leixin
      ? ofLoan<Customer>('detail', id)
      : ofEither<Customer>('detail', id, (data) => Object.keys(data ?? {}).length > 0)
  if (!order.leixin && carriesUsedBooks(order)) return ofUsedBooks<Customer>('detail', id)
  return ofShare(id)
}

export const askBooks = (order: ExpressTransOrder) =>
  carriesUsedBooks(order)
    ? ofUsedBooks<LoanOrderItem[]>('items', carriedId(order))
    : ofEither<LoanOrderItem[]>('items', carriedId(order), (data) => rowsIn(data).length > 0)
