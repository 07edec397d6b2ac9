import { getStorage, setStorage } from '@/phone/storage'

/**
 * Names the order that is about to be paid: the result page reads it back. From two pavilions on the id is that of their
 * group, so whoever pays a single order says so, or the number of an earlier checkout would count.
 */
export function writePaidOrder(orderId: string, orderNum = 1) {
  setStorage('orderId', orderId)
  setStorage('orderNum', orderNum)
}

export function readPaidOrder() {
  const orderNum = Number(getStorage<number | string>('orderNum')) || 1
  return { orderId: getStorage<string>('orderId') ?? '', isGroup: orderNum > 1 }
}
