import { paidBy } from '@/foundation/pay/payMethods'
import type { Code } from '@/foundation/status/orderStates'
import { chargeTypes } from '@/payment/feeCalculateDetail'

export const cardOrderStatus = {
  unpaid: 1,
  picking: 2,
  toInvoice: 3,
  toSend: 4,
  sent: 5,
  finished: 6,
  cancelled: 7,
} as const

type Stated = { status?: Code }

export const isIn = ({ status }: Stated, ...names: (keyof typeof cardOrderStatus)[]) =>
  names.some((name) => cardOrderStatus[name] === Number(status))

export const canCancel = (order: Stated) => isIn(order, 'unpaid', 'picking')

export const byTransfer = paidBy.other

export const isTransfer = ({ payMethod }: { payMethod?: Code }) => Number(payMethod) === byTransfer

export const isFreightWaived = ({ transFeeType }: { transFeeType?: Code }) =>
  Number(transFeeType) === chargeTypes.waived
