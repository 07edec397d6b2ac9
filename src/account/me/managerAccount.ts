import { getData, success } from '@/foundation/request'
import { setStorage } from '@/phone/storage'

export interface ManagerAccount {
  name?: string | null
  /** The pavilion's six-digit membership discount code. */
  vipDiscountCode?: string | null
  belongWarehouseCode?: string | null
}

/** The pavilions that an account manages: "-1" (all) as soon as one entry says so. */
export function managedCodes(codes?: string | null) {
  const text = String(codes ?? '')
  return text.split(',').some((code) => code.trim() === '-1') ? '-1' : text
}

export async function queryManagerAccount() {
  const reply = await getData<ManagerAccount>('/client/applet/user/queryManagerAccountByLoginUser')
  return success(reply) ? (reply.data ?? {}) : undefined
}

export function keepManagerAccount({ name, vipDiscountCode, belongWarehouseCode }: ManagerAccount) {
  setStorage('name', name ?? '')
  setStorage('vipDiscountCode', vipDiscountCode ?? '')
  setStorage('belongWarehouseCode', managedCodes(belongWarehouseCode))
}
