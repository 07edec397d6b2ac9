import { getStorage, setStorage } from '@/phone/storage'

/** One order, or with `orderNum` from 2 on a group of orders under the group's id. */
export interface OrderRef {
  orderId: string
  orderNum?: number
}

/** Stores the order for the result page. Both keys are always written: a stale `orderNum` would make it a group. */
export function writePaidOrder(orderId: string, orderNum = 1) {
  setStorage('orderId', orderId)
  setStorage('orderNum', orderNum)
}

export function readPaidOrder() {
  const orderNum = Number(getStorage('orderNum')) || 1
  return { orderId: getStorage('orderId') ?? '', isGroup: orderNum > 1 }
}
